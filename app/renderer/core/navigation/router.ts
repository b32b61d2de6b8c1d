import { injector } from '../injector';
import { forceNavigate, navigate } from './navigate';

/** What screens may ask of the router, which lives in the layer above them all. */
export interface PageRouter {
  /** Of the section shown last; empty before the first. */
  readonly showParams: { currentPage?: string };
  handleUserLogout(callback?: () => void, keepLinkState?: boolean): void;
}

declare module '../injector' {
  interface PageServices {
    'app.router': PageRouter;
  }
}

export const router = {
  navigate,
  forceNavigate,

  get showParams(): PageRouter['showParams'] {
    return injector.get('app.router').showParams;
  },

  /** Signs out on the server too, unlike the bus's `USER_LOGOUT`. */
  handleUserLogout(callback?: () => void, keepLinkState?: boolean): void {
    injector.get('app.router').handleUserLogout(callback, keepLinkState);
  },
};
