import { holdKeysFor } from '../../components/focus';
import { appStateManager } from '../../core/app-state';
import { log } from '../../core/logging';
import type { MessageModel } from '../../records/messages';
import { closeMediaPopups } from '../closeWithMessage';
import type { MediaChat } from '../MediaChat';
import type { ViewerOptions } from './frame/MediaViewer';

const loadViewers = () => import('./viewers');

type Viewers = Awaited<ReturnType<typeof loadViewers>>;

/** Kept, because even an import that is already there answers only in a later task. */
let loadedViewers: Viewers | undefined;

/** Called when the pointer comes near, so that the first click does not wait for the code. */
export async function prepareViewers(): Promise<Viewers | undefined> {
  loadedViewers ??= await loadViewers().catch((error) => void log.error('The viewers could not be loaded', error));
  return loadedViewers;
}

async function open(
  chatModel: MediaChat | undefined,
  create: (viewers: Viewers, options: ViewerOptions) => { open(): unknown },
): Promise<void> {
  const chatID = appStateManager.getCurrentChatID();
  const viewers = await (loadedViewers ?? holdKeysFor(prepareViewers()));
  if (!viewers || chatID !== appStateManager.getCurrentChatID()) return;
  // A double click asks twice.
  closeMediaPopups();
  create(viewers, { chatModel, isReadOnly: chatModel?.isReadOnlyChat() }).open();
}

export function openPhotoViewer(message: MessageModel, chat: MediaChat | undefined): Promise<void> {
  const modelId = String(message.id);
  return open(chat, ({ ImageModalView }, options) => new ImageModalView({ ...options, modelId }));
}

export function openVideoViewer(model: MessageModel, chat: MediaChat | undefined): Promise<void> {
  return open(chat, ({ VideoModalView }, options) => new VideoModalView({ ...options, model }));
}
