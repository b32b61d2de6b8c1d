import type { AppWindow, View } from '../../../runtime/api';
import type { Window } from '../../../shared/records';

/** `create` builds the window hidden and empty; whoever asked loads `url` into it. */
export interface WindowWrapper {
  readonly token: Window;
  readonly url: string;
  readonly window?: AppWindow;
  create(): Promise<WindowWrapper | undefined>;
}

/** What one external window shows below its navigation bar. */
export interface ExternalContent {
  readonly view?: View;
  /** Ties the view's end to that of the window. */
  setupWindowListeners(parent: AppWindow, view: View): void;
}

export interface ContentWrapper {
  create(): Promise<ExternalContent | undefined>;
}

export interface ViewWrapper {
  readonly view?: View;
  create(): Promise<ViewWrapper | undefined>;
}
