/** By itself the engine starts a process for each test file that no page ever gets, and one for each window's address bar. */
const needless = ['SpareRendererForSitePerProcess', 'WebUIOmniboxPopup', 'WebUIOmniboxAimPopup'];

/** The driver's own switch of this name, which the later one replaces. */
const driversOwn = [
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsUpgrades',
  'HttpsFirstBalancedModeAutoEnable',
  'MediaRouter',
  'PaintHolding',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'OptimizationHints',
  'NetworkTimeServiceQuerying',
  'AimEnabled',
  'PreconnectToSearch',
];

/** What is compiled while it arrives is compiled anew for each page. The engine knows a whole script from the page before. */
const streaming = ['ScriptStreaming', 'BackgroundResourceFetch'];

/** Switches that take processor time off each test file's page. */
export const cheaperPages = [
  `--disable-features=${[...needless, ...driversOwn, ...streaming].join()}`,
  // The engine would write down the compiled form of each script for the next page, but keeps nothing for one of a test.
  '--blink-settings=v8CacheOptions=1',
  // WebAssembly as it is compiled at first: no test runs it for so long that faster code would pay.
  '--js-flags=--liftoff-only',
];
