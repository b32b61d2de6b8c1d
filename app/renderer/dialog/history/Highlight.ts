const ON_AFTER_MS = 700;
const OFF_AFTER_MS = 4000;
const CLASS_NAME = 'message-highlight';
/** For the list's frame. Were it to look for the row by itself, each row that comes or goes would have it styled anew. */
const FRAME_CLASS_NAME = 'dialog-chat-wrapper--highlights';

/** Lights up one message for a while. A row may lose its view meanwhile, so the element is looked up each time. */
export class Highlight {
  private timers: number[] = [];
  private lit?: Element | null;

  constructor(
    private readonly frame: Element,
    private readonly findRow: (id: string) => Element | null | undefined,
  ) {}

  start(id: string): void {
    this.stop();
    const light = () => {
      this.lit = this.findRow(id);
      this.lit?.classList.add(CLASS_NAME);
      this.frame.classList.toggle(FRAME_CLASS_NAME, Boolean(this.lit));
    };
    this.timers = [window.setTimeout(light, ON_AFTER_MS), window.setTimeout(() => this.stop(), OFF_AFTER_MS)];
  }

  stop(): void {
    for (const timer of this.timers) clearTimeout(timer);
    this.lit?.classList.remove(CLASS_NAME);
    this.frame.classList.remove(FRAME_CLASS_NAME);
    this.lit = undefined;
  }
}
