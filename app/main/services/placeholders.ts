// Host services that are not built yet. Each holds its identifier, and its place in the start order, and does
// nothing. To build one, move it to a folder of its own and point `bindServices` at it.
import type { AppWindow } from '../../runtime/api';
import { injectable } from '../shell/container';

@injectable()
export class TrayMenu {
  buildAndSet(_window: AppWindow): void {}
}

/** Answers nothing, so whoever asks the window factory for it gets a failure. */
@injectable()
export class SuperAppLoadingView {
  async create(): Promise<undefined> {}
}

@injectable()
export class UpdateService {}

@injectable()
export class UpdateMediator {}

@injectable()
export class TopBarMediator {}

@injectable()
export class TrayMediator {}

@injectable()
export class AutoLaunchIpcMainInvokeMediator {}

@injectable()
export class AutoLaunchFactory {}

@injectable()
export class DownloadHandlerStrategy {}

@injectable()
export class QueuedDownloadHandler {}

@injectable()
export class ParallelDownloadHandler {}

@injectable()
export class DownloadIpcMainMediator {}

@injectable()
export class ProgressService {}

@injectable()
export class ProgressWebContentsEmitter {}

@injectable()
export class NotificationService {}

@injectable()
export class BadgeService {}

@injectable()
export class BadgeIpcMainMediator {}

@injectable()
export class BadgeIpcMainInvokeMediator {}

@injectable()
export class ImageGenerationService {}

@injectable()
export class ImageConvertService {}

@injectable()
export class SuperAppFactory {}
