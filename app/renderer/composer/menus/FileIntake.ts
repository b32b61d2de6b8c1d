import { type Ending, tell } from '../../core/alerts';
import { MAX_UPLOAD_FILES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { MessageModel } from '../../records/messages';
import { pickFile } from '../attachments';

/** Lets picked, dropped and pasted files in, as far as there is room beside the pending ones. */
export class FileIntake {
  private picker?: HTMLInputElement;
  /** Shown once in the life of a composer. */
  private hasShownLimit = false;
  private closeAlert = () => {};

  constructor(
    private readonly pending: { length: number },
    private readonly attach: (attachment: MessageModel) => void,
  ) {}

  uploadFile(accept: string): void {
    this.picker?.remove();
    const picker = Object.assign(document.createElement('input'), { type: 'file', accept, multiple: true });
    picker.hidden = true;
    picker.oncancel = () => picker.remove();
    picker.onchange = () => {
      this.checkCountUploadFiles(picker.files ?? []);
      picker.remove();
    };
    this.picker = document.body.appendChild(picker);
    picker.click();
  }

  checkCountUploadFiles(offered: Iterable<File>): void {
    const files = [...offered];
    const room = Math.max(0, MAX_UPLOAD_FILES - this.pending.length);
    if (files.length > room) this.showLimit();
    for (const file of files.slice(0, room)) this.attach(pickFile(file));
  }

  release(): void {
    // A choice that comes after the chat has been left must not land in the next one.
    if (this.picker) this.picker.onchange = null;
    this.picker?.remove();
    this.closeAlert();
  }

  private showLimit(): void {
    if (this.hasShownLimit) return;
    this.hasShownLimit = true;
    const untilReleased: Ending = (close) => {
      this.closeAlert = close;
      return () => {};
    };
    const limit = `${MAX_UPLOAD_FILES} ${localizationManager.getPluralisation('file-plural', MAX_UPLOAD_FILES)}`;
    void tell({
      title: localizationManager.get('message'),
      message: localizationManager.getFormatting('restrict-upload-files', limit),
      isAlert: true,
      until: [untilReleased],
    });
  }
}
