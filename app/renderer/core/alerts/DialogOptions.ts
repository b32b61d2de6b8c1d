interface DialogContent {
  el?: Element;
  render?(...args: never[]): unknown;
  remove?(options?: unknown): unknown;
}

/** What a question or a notice looks like, and what happens on its way out. Texts are shown as plain text. */
export interface DialogOptions {
  title?: string;
  /** Which one it is about, by name, when it could be about another group, chat, person or file. */
  subtitle?: string | null;
  message?: string;
  /** A detail behind a link, for those who want to know more. */
  infoMessage?: string;
  submits?: { title: string; action?: () => unknown; isBtnDisabled?: boolean; isDanger?: boolean }[];
  cancelBtn?: string;
  /** Declining is what ends or removes something. */
  isCancelDanger?: boolean;
  /** Exactly `false` keeps the dialog open and the question unanswered. */
  beforeSubmit?: (event?: unknown) => unknown;
  beforeCancel?: () => unknown;
  cancel?: () => unknown;
  /** The popup cancels itself after `duration` milliseconds. */
  isAlert?: boolean;
  duration?: number;
  maxWidth?: number;
  isCloseAfterSubmit?: boolean;
  optionalClass?: string;
  /** Titles always wrap; the option is accepted for callers that ask for it. */
  titleWrapping?: boolean;
  /** A view in the dialog. By its event "ready" it says whether the user may submit. */
  subview?: {
    template?: DialogContent | Element;
    alignContent?: string;
    marginContent?: string | number;
    templateScrolling?: boolean;
  };
  /** Escape and a press beside ask first when something would be lost. Of texts that were written in it the dialog knows. */
  hasInput?: () => boolean;
  /** A dialog replaces the earlier one of its topic; without one, the earlier question or notice. */
  topic?: string;
  /** It concerns the sign-in, and is shown without a session too. */
  isForSignIn?: boolean;
  /** Gets the way to close the dialog without an answer. */
  opened?: (close: () => void) => void;
  /** Runs once, however the dialog ends. */
  closed?: () => void;
}

export interface DialogChanges
  extends Pick<DialogOptions, 'title' | 'subtitle' | 'message' | 'cancelBtn' | 'infoMessage'> {
  /** New labels, by position. */
  submits?: string[];
  isSubmitsHidden?: boolean;
}
