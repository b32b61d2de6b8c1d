/**
 * The network's part of the browser on a thread instead of in a process: a start takes a fifth less processor time. The
 * product does without, because large files then travel more slowly. The part for the cameras needs its process: on a
 * thread it names no device until the first page has come to rest, and a microphone kept a call waiting for half a minute.
 * Nor does the browser keep a process ready for the next page. The tests of the package have all as users have it.
 */
export const cheaperStart = [
  '--enable-features=NetworkServiceInProcess2',
  '--disable-features=SpareRendererForSitePerProcess',
];
