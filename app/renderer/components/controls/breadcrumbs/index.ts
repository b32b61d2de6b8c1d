export { BREADCRUMB_TYPES, BreadCrumbsModel, type Breadcrumb } from './BreadCrumbsModel';
export { BreadcrumbComponent } from './BreadcrumbComponent';
