import type { core } from 'zod/mini';
import { BROWSER_PANEL_PAGE, DIALOG_PAGE, type Page, SUPER_APP_LOADING_PAGE, Window } from '../records/windows';

export type Mode = 'send' | 'sendSync' | 'invoke';
type ArgumentSchemas = readonly core.$ZodType[];

/** Who may use a channel. */
interface Audience {
  /** Pages that may name the channel to `hostBridge.ipc`. */
  pages?: readonly Page[];
  /** Pages where only the bridge script uses it, behind an operation of its own. */
  bridges?: readonly Page[];
}

export interface Message<Schemas extends ArgumentSchemas = ArgumentSchemas> extends Audience {
  args: Schemas;
}

export interface MessageToHost<
  Kind extends Mode = Mode,
  Schemas extends ArgumentSchemas = ArgumentSchemas,
  Answer = unknown,
> extends Message<Schemas> {
  mode: Kind;
  /** Never set: it carries the type of the answer. */
  answer?: { value: Answer };
  /** A failed synchronous request raises in the page instead of answering nothing. */
  raises?: boolean;
}

export const MAIN: Page = Window.Main;
export const CALL_REQUEST: Page = Window.CallRequest;
export const PICKER: Page = Window.DesktopCapture;
export const SPLASH: Page = Window.Splash;
export const TROUBLESHOOTING: Page = Window.MediaTroubleshooting;
export const PANEL: Page = BROWSER_PANEL_PAGE;
export const LOADER: Page = SUPER_APP_LOADING_PAGE;
export const DIALOG: Page = DIALOG_PAGE;

export const messenger: Audience = { pages: [MAIN] };
export const messengerBridge: Audience = { bridges: [MAIN] };

function toHost<Kind extends Mode, Answer>(mode: Kind) {
  return <Schemas extends ArgumentSchemas>(
    audience: Audience & { raises?: boolean },
    ...args: Schemas
  ): MessageToHost<Kind, Schemas, Answer> => ({ ...audience, mode, args });
}

export const send = toHost<'send', void>('send');
export const sendSync = <Answer>() => toHost<'sendSync', Answer>('sendSync');
export const invoke = <Answer>() => toHost<'invoke', Answer>('invoke');

export function listen<Schemas extends ArgumentSchemas>(audience: Audience, ...args: Schemas): Message<Schemas> {
  return { ...audience, args };
}
