import type { VeskoMediaStream } from '../../call-engine';

/** Which of a tile's two pictures is meant: the camera or the shared screen. */
export const PARTICIPANT_VIDEO_MODE = { PRIMARY: 'primary', SECONDARY: 'secondary' } as const;
export type ParticipantVideoMode = (typeof PARTICIPANT_VIDEO_MODE)[keyof typeof PARTICIPANT_VIDEO_MODE];

interface ShownPictures {
  camera: boolean;
  screen: boolean;
}

/** The two video elements of a tile. A stream stays attached while its picture is hidden, so a swap costs no offer. */
export class TileVideos {
  private wish?: ShownPictures;

  constructor(
    private readonly camera: HTMLVideoElement,
    private readonly screen: HTMLVideoElement,
  ) {}

  get isScreenShown(): boolean {
    return this.screen.dataset.state === 'play';
  }

  attach(camera: VeskoMediaStream | null | undefined, screen: VeskoMediaStream | null | undefined): void {
    if (screen) this.screen.mediaStream = screen;
    if (camera) this.camera.mediaStream = camera;
  }

  /** Says whether the wish is a new one. The same wish again leaves the user's swap alone. */
  show(wish: ShownPictures): boolean {
    if (wish.camera === this.wish?.camera && wish.screen === this.wish.screen) return false;
    this.wish = wish;
    this.apply(wish);
    return true;
  }

  /** Answers the picture that is shown now. */
  swap(): ParticipantVideoMode {
    const screen = !this.isScreenShown;
    this.apply({ camera: !screen, screen });
    return screen ? PARTICIPANT_VIDEO_MODE.SECONDARY : PARTICIPANT_VIDEO_MODE.PRIMARY;
  }

  /** An element that is only thrown away goes on receiving. */
  detach(): void {
    this.camera.mediaStream = null;
    this.screen.mediaStream = null;
  }

  private apply({ camera, screen }: ShownPictures): void {
    setShown(this.camera, camera);
    setShown(this.screen, screen);
  }
}

function setShown(element: HTMLVideoElement, isShown: boolean): void {
  element.style.visibility = isShown ? 'visible' : 'hidden';
  element.dataset.state = isShown ? 'play' : 'stop';
}
