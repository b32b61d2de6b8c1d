/**
 * Tries to open a link in an installed app and calls a fallback when the page shows no sign that
 * one took over. The constructor reads the user agent once and settles which sign to wait for and
 * how to open the link. The open method starts the wait first and opens the link after it, and
 * isRunning lets one attempt run at a time. Both waits clear that flag before the fallback runs,
 * so the fallback may call open again.
 */
export const Device = { Android: 0, Ios: 1 } as const;
/**
 * Android is 0, so test a device against undefined and not for truthiness.
 */
export type Device = (typeof Device)[keyof typeof Device];

type Fallback = (device: Device | undefined) => void;

const COUNTDOWN_STEP_MS = 10;
const VISIBILITY_EVENTS = ['visibilitychange', 'webkitvisibilitychange'];

/** Opens a link in an app. No browser says whether one answered: the only sign is that the page got hidden. */
export class DeeplinkHandler {
  readonly defaultDelayTime = 1500;
  readonly device: Device | undefined;
  isRunning = false;
  private readonly isSafari: boolean;
  private readonly opensByLocation: boolean;

  constructor(
    userAgent = navigator.userAgent,
    private readonly address: Pick<Location, 'assign'> = location,
  ) {
    const isChrome = /(?:chrome|crios)\/[\d.]+/i.test(userAgent);
    // Chrome also writes Safari into its user agent, hence the exclusions.
    this.isSafari = !isChrome && !/ucbrowser/i.test(userAgent) && / safari/i.test(userAgent);
    this.opensByLocation =
      (this.isSafari || isChrome || /huawei|honorkiw|vivo/i.test(userAgent)) && !/qbwebviewtype\/1/i.test(userAgent);
    // A desktop Mac writes "Mac OS X" without "like" and so leaves the device undefined.
    if (/like mac os x/i.test(userAgent)) this.device = Device.Ios;
    else if (/android|xiaomi/i.test(userAgent)) this.device = Device.Android;
  }

  open(url: string, fallback: Fallback, delayMs = this.defaultDelayTime): void {
    if (this.isRunning) return;
    this.isRunning = true;

    if (this.isSafari) this.countDown(fallback, delayMs);
    else this.waitUntilHidden(fallback, delayMs);

    if (this.opensByLocation) this.address.assign(url);
    else openThroughFrame(url);
  }

  private waitUntilHidden(fallback: Fallback, delayMs: number): void {
    const watch = new AbortController();
    const finish = () => {
      clearTimeout(timer);
      watch.abort();
      this.isRunning = false;
    };
    const timer = setTimeout(() => {
      finish();
      if (!document.hidden) fallback(this.device);
    }, delayMs);
    for (const name of VISIBILITY_EVENTS) {
      document.addEventListener(name, () => document.hidden && finish(), { signal: watch.signal });
    }
  }

  /** This browser suspends the page instead of hiding it: a countdown that took too long means that an app answered. */
  private countDown(fallback: Fallback, delayMs: number): void {
    const steps = Math.floor((delayMs + 1000) / COUNTDOWN_STEP_MS);
    const startedAt = Date.now();
    let stepsLeft = steps;
    const timer = setInterval(() => {
      stepsLeft -= 1;
      if (stepsLeft > 0) return;
      clearInterval(timer);
      this.isRunning = false;
      // With the default delay of 1500 ms there are 250 steps, nominally 2500 ms; the fallback
      // runs if less than 3000 ms really passed.
      if (Date.now() - startedAt < steps * COUNTDOWN_STEP_MS + 500) fallback(this.device);
    }, COUNTDOWN_STEP_MS);
  }
}

function openThroughFrame(url: string): void {
  const frame = document.createElement('iframe');
  frame.style.cssText = 'display: none; height: 0; border: 0';
  // The frame has no document to hold the link until it is in the page.
  document.body.append(frame);
  const link = Object.assign(document.createElement('a'), { href: url, target: '_parent', textContent: 'open' });
  frame.contentDocument?.body.append(link);
  link.click();
}
