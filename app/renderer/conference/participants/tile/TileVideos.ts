import type { VeskoMediaStream } from '../../../call-engine';
import { hasFrame } from '../frames';
import { giveVideoBack, takeVideo } from './spareVideos';

interface ShownPictures {
  camera: boolean;
  screen: boolean;
}

/** The pictures of a tile. A stream stays attached while its picture is hidden, so a swap costs no offer. */
export class TileVideos {
  private readonly camera: HTMLVideoElement;
  /** Few people ever share one. */
  private screen?: HTMLVideoElement;
  private wish: ShownPictures = { camera: false, screen: false };

  constructor(
    place: HTMLElement,
    private readonly memberId: string,
    isOwn: boolean,
  ) {
    this.camera = takeVideo(`${memberId}-video`);
    this.camera.classList.toggle('conference-video--my-camera', isOwn);
    this.apply(this.wish);
    place.append(this.camera);
  }

  get isScreenShown(): boolean {
    return this.screen?.dataset.state === 'play';
  }

  /** Whether the picture that is to be seen has begun to come. If not, its first frame is told. */
  hasFrame(onFirst: () => void): boolean {
    const shown = this.isScreenShown ? this.screen : this.camera;
    return shown?.dataset.state === 'play' && hasFrame(shown, onFirst);
  }

  attach(camera: VeskoMediaStream | null | undefined, screen: VeskoMediaStream | null | undefined): void {
    if (camera) this.camera.mediaStream = camera;
    if (!screen) return;
    this.screen ??= this.addScreen();
    this.screen.mediaStream = screen;
  }

  /** Says whether that ended the user's swap. The same wish again leaves it alone while there are two pictures. */
  show(wish: ShownPictures, hasBoth: boolean): boolean {
    const isSame = wish.camera === this.wish.camera && wish.screen === this.wish.screen;
    if (isSame && (hasBoth || wish.screen === this.isScreenShown)) return false;
    this.wish = wish;
    this.apply(wish);
    return true;
  }

  /** Until the next change of the wish. */
  swapTo(isScreen: boolean): void {
    this.apply({ camera: !isScreen, screen: isScreen });
  }

  remove(): void {
    giveVideoBack(this.camera);
    if (this.screen) giveVideoBack(this.screen);
  }

  private addScreen(): HTMLVideoElement {
    const element = takeVideo(`${this.memberId}-video-secondary`);
    setShown(element, false);
    this.camera.after(element);
    return element;
  }

  private apply({ camera, screen }: ShownPictures): void {
    setShown(this.camera, camera);
    if (this.screen) setShown(this.screen, screen);
  }
}

function setShown(element: HTMLVideoElement, isShown: boolean): void {
  element.style.visibility = isShown ? 'visible' : 'hidden';
  element.dataset.state = isShown ? 'play' : 'stop';
}
