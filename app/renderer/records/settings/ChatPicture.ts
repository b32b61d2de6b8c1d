import { BackgroundType, CHAT_BACKGROUNDS, CHAT_PATTERN } from './enumerations';
import { UploadAddresses } from './UploadAddresses';

export interface ThemeBackground {
  type: BackgroundType;
  /** A shipped picture's path, or an uploaded one's id. */
  background?: string;
}

/** The picture that the chat areas within an element have behind their messages. */
export class ChatPicture {
  private readonly uploads = new UploadAddresses();

  constructor(private readonly element: HTMLElement) {}

  /** `source` is the data URL of an uploaded picture. */
  show({ type, background }: ThemeBackground, source?: string): void {
    const path = type === BackgroundType.Default && CHAT_BACKGROUNDS.find((each) => each === background);
    // A relative address would be resolved against the style sheet that uses the variable.
    const shipped = path && new URL(path, document.baseURI).href;
    const [upload] = this.uploads.hold(type === BackgroundType.Loaded && source ? [source] : []);
    const address = upload ?? shipped;
    const value = address ? `url("${address}")` : '';
    const isPattern = path === CHAT_PATTERN;
    this.element.style.setProperty('--chat-bg-image', isPattern ? '' : value);
    this.element.style.setProperty('--chat-bg-pattern', isPattern ? value : '');
  }

  clear(): void {
    this.show({ type: BackgroundType.None });
  }
}
