/*
 * Keeps a path of crumbs and finds, reports or cuts them by id or position. Choosing a crumb and
 * shortening the path are separate calls, so the caller decides whether the path is cut before the
 * callback runs.
 */
import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

export const BREADCRUMB_TYPES = { NAVIGATION: 'navigation', INDICATION: 'indication' } as const;

type BreadcrumbType = (typeof BREADCRUMB_TYPES)[keyof typeof BREADCRUMB_TYPES];

export interface Breadcrumb {
  id: string | number;
  value: string;
}

interface BreadcrumbAttributes {
  /** From the root on. */
  items: Breadcrumb[];
  type?: BreadcrumbType;
  onSelectBreadcrumb?(crumb: Breadcrumb): unknown;
}

@Model({ defaults: { items: [], type: BREADCRUMB_TYPES.NAVIGATION } })
export class BreadCrumbsModel extends ControlModel<BreadcrumbAttributes> {
  @Attribute items!: Breadcrumb[];
  @Attribute type!: BreadcrumbType;

  indexOfCrumb(id: Breadcrumb['id']): number {
    // Compared as text, since a view reads ids back from an attribute: 1 matches "1". An unknown
    // id gives -1, for which `selectBreadcrumb` finds no crumb and calls nothing.
    return this.items.findIndex((crumb) => String(crumb.id) === String(id));
  }

  selectBreadcrumb(id: Breadcrumb['id']): void {
    const crumb = this.items[this.indexOfCrumb(id)];
    if (crumb) this.get('onSelectBreadcrumb')?.(crumb);
  }

  /** Keeps `count` crumbs from `start` on and drops the rest. */
  removeItems(start: number, count: number): void {
    this.items = this.items.slice(start, start + count);
  }
}
