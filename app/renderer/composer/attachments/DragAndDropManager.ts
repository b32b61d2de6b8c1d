import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { parseFileName } from '../../core/helpers';
import { watchOpenChat } from '../../message-actions';
import { describeDrag } from './dragStart';
import { fetchDroppedAddress, fetchDroppedMedia } from './fetchDropped';
import './DragAndDropManager.css';

const DRAG_EVENTS = ['drag', 'dragend', 'dragover', 'dragenter', 'dragleave', 'drop'] as const;
const HOVER_CLASS = 'popup--drag-hover';

const inChat = (selector: string) => document.querySelector<HTMLElement>(`.chat-content ${selector}`);

function isOver(element: Element | null | undefined, { clientX: x, clientY: y }: MouseEvent): boolean {
  const box = element?.getBoundingClientRect();
  return box !== undefined && x >= box.left && x < box.right && y >= box.top && y < box.bottom;
}

/** Turns whatever is dropped on the chat or pasted into it into files for the composer. */
class DragAndDrop {
  private isDragStartedFromCurrentChat = false;
  private overlay?: HTMLElement | null;
  private pageHandlers?: AbortController;
  private chatHandlers?: AbortController;

  init(): void {
    this.pageHandlers?.abort();
    this.pageHandlers = new AbortController();
    const { signal } = this.pageHandlers;
    // Left to the engine, a dropped file would take the page's place.
    for (const name of DRAG_EVENTS) document.addEventListener(name, (event) => event.preventDefault(), { signal });
    document.addEventListener('dragstart', (event) => this.handleDragStart(event), { signal });
    document.addEventListener('dragenter', (event) => this.handleDragOver(event), { signal });
    document.addEventListener('dragover', (event) => this.handleDragOver(event), { signal });
    document.addEventListener('dragleave', (event) => this.handleDragLeave(event), { signal });
    // On the way down: a chat's row may keep its drop to itself.
    document.addEventListener('drop', (event) => this.takeDrop(event), { signal, capture: true });
    document.addEventListener('dragend', () => this.endDrag(), { signal });
  }

  remove(): void {
    this.endDrag();
    this.pageHandlers?.abort();
    this.removeHandler();
  }

  /** For the dialog that is in the page now. */
  initHandler(): void {
    this.removeHandler();
    this.chatHandlers = new AbortController();
    const { signal } = this.chatHandlers;
    this.overlay = inChat('.popup-layout--drag');
    this.overlay?.addEventListener('dragenter', () => this.markHover(true), { signal });
    this.overlay?.addEventListener('dragleave', (event) => this.markHover(isOver(this.overlay, event)), { signal });
    inChat('.dialog-keyboard')?.addEventListener('paste', (event) => this.handlePaste(event, true), { signal });
    inChat('.dialog-chat')?.addEventListener('paste', (event) => this.handlePaste(event, false), { signal });
  }

  removeHandler(): void {
    this.chatHandlers?.abort();
    this.overlay = undefined;
  }

  handleFiles(files: Iterable<File>): void {
    eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [...files]);
    this.showOverlay(false);
  }

  async handleDrop({ dataTransfer }: DragEvent): Promise<void> {
    if (!dataTransfer) return;
    if (dataTransfer.files.length > 0) return this.handleFiles(dataTransfer.files);
    const address = dataTransfer.getData('text');
    await this.attachLater(fetchDroppedAddress(address, dataTransfer.getData('name') || parseFileName(address)));
  }

  handleDropMediaFile(fileInfo: string): Promise<void> {
    return this.attachLater(fetchDroppedMedia(fileInfo));
  }

  private async attachLater(coming: Promise<File | undefined>): Promise<void> {
    const isSameChat = watchOpenChat();
    const file = await coming;
    if (file && isSameChat()) this.handleFiles([file]);
  }

  private handleDragStart({ target, dataTransfer }: DragEvent): void {
    // A dragged selection begins at a text node.
    this.isDragStartedFromCurrentChat = Boolean(document.getElementById('chat-main')?.contains(target as Node));
    if (target instanceof HTMLElement && dataTransfer) describeDrag(target, dataTransfer);
  }

  private handleDragOver({ target, dataTransfer }: DragEvent): void {
    // An editor deletes its text when it hears that the drag has moved it.
    if (dataTransfer) dataTransfer.dropEffect = 'copy';
    const isOverDialog = Boolean(document.getElementById('chat-dialog')?.contains(target as Node));
    const chat = channel('chats-channel').request(APP_EVENTS.CHAT_MODEL);
    this.showOverlay(isOverDialog && !this.isDragStartedFromCurrentChat && !chat?.isReadOnlyChat());
  }

  /** A drag that leaves the window, or is given up, goes on to no other element. */
  private handleDragLeave(event: DragEvent): void {
    if (!event.relatedTarget || !isOver(document.querySelector('.chat-content'), event)) this.showOverlay(false);
  }

  /** The overlay leaves heading and composer in sight, and a file let go there is meant for the chat all the same. */
  private takeDrop(event: DragEvent): void {
    const isForChat = this.overlay?.hidden === false;
    this.endDrag();
    if (isForChat) void this.handleDrop(event);
  }

  private endDrag(): void {
    this.isDragStartedFromCurrentChat = false;
    this.showOverlay(false);
  }

  private showOverlay(isShown: boolean): void {
    this.overlay?.toggleAttribute('hidden', !isShown);
    if (!isShown) this.markHover(false);
  }

  private markHover(isHovered: boolean): void {
    this.overlay?.querySelector('.popup--drag')?.classList.toggle(HOVER_CLASS, isHovered);
  }

  /** The field takes the pasted text itself. */
  private handlePaste(event: ClipboardEvent, isIntoComposer: boolean): void {
    const text = isIntoComposer ? event.clipboardData?.getData('text/plain').trim() : '';
    // Office programs put a picture of the copied text beside it.
    const isPictureOfText = ({ type }: File) => text && type === 'image/png' && !/png$/i.test(text);
    const files = [...(event.clipboardData?.files ?? [])].filter((file) => !isPictureOfText(file));
    if (files.length === 0) return;
    event.preventDefault();
    this.handleFiles(files);
  }
}

export const DragAndDropManager = new DragAndDrop();
