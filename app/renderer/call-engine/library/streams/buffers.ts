declare global {
  interface MediaStreamTrack {
    /** The numbers under which the track travels. Statistics are matched by them, and problem reports name them. */
    ssrcs?: number[];
  }
}

/** Buffers never change: a supplier hands out a new one instead, and consumers compare them by identity. */
abstract class TrackBuffer {
  constructor(
    private readonly track: MediaStreamTrack,
    private readonly remote: boolean,
  ) {}

  getTrack(): MediaStreamTrack {
    return this.track;
  }

  isRemote(): boolean {
    return this.remote;
  }
}

export class AudioBuffer extends TrackBuffer {}

/** A track with what its sender intends for it. */
export class VideoBuffer extends TrackBuffer {
  constructor(
    track: MediaStreamTrack,
    remote: boolean,
    private readonly width = Infinity,
    private readonly height = Infinity,
    private readonly bitrate = Infinity,
    private readonly adaptivity = 1,
    private readonly scale = 1,
  ) {
    super(track, remote);
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getBitrate(): number {
    return this.bitrate;
  }

  /** The number of quality layers, 1 to 3. */
  getAdaptivity(): number {
    return this.adaptivity;
  }

  getScale(): number {
    return this.scale;
  }
}
