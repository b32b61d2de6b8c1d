export { BreadCrumbsModel } from './BreadCrumbsModel';
export { BreadcrumbComponent } from './BreadcrumbComponent';
