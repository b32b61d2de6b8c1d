/*
 * Connects the life of a service worker to its events: it fills a cache on installation, clears
 * old ones on activation and passes clicks on notifications to the open windows. Work that takes
 * time goes to `waitUntil`, which keeps the worker alive until it settles.
 */
import { CLIENT_ACTION, type ClientMessage, NOTIFICATION_TAG } from '../clientMessage';

/** A new prefix discards the caches of every earlier version. */
const VERSION = 'v2::';

const FUNDAMENTALS = [
  'index.html',
  'assets/images/favicons/favicon.ico',
  'assets/images/favicons/favicon-16x16.png',
  'assets/images/favicons/favicon-96x96.png',
  'assets/images/favicons/favicon-194x194.png',
];

interface WorkerEvent {
  waitUntil(work: Promise<unknown>): void;
}

interface Click {
  notification: Pick<Notification, 'tag' | 'data' | 'close'>;
  /** Empty for a click beside the buttons. */
  action: string;
}

interface WorkerEvents {
  install: WorkerEvent;
  activate: WorkerEvent;
  message: { data?: { action?: string } };
  notificationclick: WorkerEvent & Click;
}

/** What is used of a worker's global. The compiler's own description cannot be loaded beside the page's. */
export interface WorkerScope {
  caches: CacheStorage;
  clients: {
    claim(): Promise<void>;
    matchAll(which: {
      type: 'window';
      includeUncontrolled: boolean;
    }): Promise<{ postMessage(message: ClientMessage): void; focus(): Promise<unknown> }[]>;
  };
  skipWaiting(): Promise<void>;
  addEventListener<Name extends keyof WorkerEvents>(name: Name, listener: (event: WorkerEvents[Name]) => void): void;
}

export function serveWorker(scope: WorkerScope): void {
  // `addAll` takes all or nothing: one file that fails to load fails the installation.
  scope.addEventListener('install', (event) =>
    event.waitUntil(scope.caches.open(`${VERSION}fundamentals`).then((cache) => cache.addAll(FUNDAMENTALS))),
  );
  scope.addEventListener('activate', (event) => event.waitUntil(takeOver(scope)));
  // A new worker otherwise waits until the pages of the former one are gone.
  scope.addEventListener('message', ({ data }) => data?.action === 'skipWaiting' && scope.skipWaiting());
  scope.addEventListener('notificationclick', (event) => event.waitUntil(relayClick(scope, event)));
}

async function takeOver({ caches, clients }: WorkerScope): Promise<void> {
  // With the prefix `v2::`, a cache named `v1::fundamentals` goes and `v2::fundamentals` stays.
  const outdated = (await caches.keys()).filter((name) => !name.startsWith(VERSION));
  await Promise.all(outdated.map((name) => caches.delete(name)));
  // Pages that are already open come under this worker without a reload.
  await clients.claim();
}

async function relayClick({ clients }: WorkerScope, click: Click): Promise<void> {
  const { tag, data } = click.notification;
  click.notification.close();
  if (tag !== NOTIFICATION_TAG.MESSAGE && tag !== NOTIFICATION_TAG.CALL) return;
  // A click beside the buttons has an empty action and falls through to opening the chat. On a
  // message the action is not looked at.
  const action = (tag === NOTIFICATION_TAG.CALL && click.action) || CLIENT_ACTION.CHAT_OPEN;
  // Includes windows that were loaded before this worker took control.
  const windows = await clients.matchAll({ type: 'window', includeUncontrolled: true });
  for (const page of windows) page.postMessage({ action, data });
  // Declining a call brings no window forward. A refused focus must not fail the rest, hence
  // `allSettled`.
  if (action !== CLIENT_ACTION.CALL_CANCEL) await Promise.allSettled(windows.map((page) => page.focus()));
}
