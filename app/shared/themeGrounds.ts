import { Theme } from './records';

/** The theme sheet's `--basic-color`, for windows whose page has not painted yet. */
export const THEME_GROUNDS: Record<Theme, string> = {
  [Theme.Classic]: '#ffffff',
  [Theme.Light]: '#ffffff',
  [Theme.Dark]: '#1b1f2a',
};
