export class VeskoSDKOptions {
  private useVp9ForSendingVideo: boolean;

  constructor(original?: VeskoSDKOptions) {
    this.useVp9ForSendingVideo = original?.useVp9ForSendingVideo ?? false;
  }

  isUseVp9ForSendingVideo(): boolean {
    return this.useVp9ForSendingVideo;
  }

  setUseVp9ForSendingVideo(isUsed: boolean): void {
    this.useVp9ForSendingVideo = isUsed;
  }
}

/** Written by `VeskoSDK.initialize` and read by connections, which the facade loads and which so cannot import it. */
export const globalOptions: { current?: VeskoSDKOptions } = {};
