// What only the page itself can know, noted there for the laws.
import type { Thing } from './eyes';

declare global {
  var notes: {
    /** What the last presses of the mouse have hit: rows move while the hand is on its way. */
    hits: Thing[];
    /** Where the button went down: it may come up over another row. */
    aims: (Thing | undefined)[];
    /** What should not have been, in words. */
    faults: string[];
  };
  /** Past a page that loads anew. */
  var tellOfSend: (send: SendInSight) => void;
}

export interface SendInSight {
  /** Where it goes, as far as it can be seen: of the chats ticked for a forward, some may not be drawn. */
  chats: (string | undefined)[];
  text: string;
  forwardedCount: number;
  /** Without its sender a message is sent anew. */
  isResent: boolean;
}

/** In every window, from its first line on, after `openEyes`. */
export function noteKeys(): void {
  globalThis.notes = { faults: [], hits: [], aims: [] };
  const LEADS = /^(Tab|Arrow|Home|End|Page|Enter|Escape)/;
  const SOONEST_ANSWER_MS = 200;
  let key = '';
  let keyBegan = 0;
  let pointedAt: Node | null = null;
  const ledTo = new WeakSet<EventTarget>();
  const shownAt = new WeakMap<Element, number>();
  const nameOf = (element: Element) =>
    (element.ariaLabel ?? element.textContent ?? '').trim().replace(/\s+/g, ' ').slice(0, 40);
  const dialogs = () => [...document.querySelectorAll('[role="dialog"], [role="alertdialog"]')];

  new MutationObserver(() => {
    for (const each of dialogs()) if (!shownAt.has(each)) shownAt.set(each, performance.now());
  }).observe(document, { childList: true, subtree: true });

  const notePress = ({ isTrusted, target }: Event) => {
    const hit = isTrusted && target instanceof Element && eyes.thingAt(target);
    if (hit) notes.hits.push(hit);
  };
  addEventListener('contextmenu', notePress, true);
  addEventListener(
    'pointerdown',
    ({ target }) => {
      key = '';
      pointedAt = target as Node;
      notes.aims.push(target instanceof Element ? eyes.thingAt(target) : undefined);
    },
    true,
  );
  addEventListener(
    'keydown',
    (event) => {
      key = event.key;
      if (!event.repeat) keyBegan = performance.now();
      if (key !== 'Enter') return;
      const early = dialogs().filter((each) => keyBegan - (shownAt.get(each) ?? 0) < SOONEST_ANSWER_MS);
      setTimeout(() => {
        // A newer notice of the same may have taken its place.
        const standing = dialogs().map(nameOf);
        for (const each of early)
          if (!each.isConnected && !standing.includes(nameOf(each)))
            notes.faults.push(`Enter answered "${nameOf(each)}" before anybody could read it`);
      }, 100);
    },
    true,
  );
  addEventListener(
    'focusin',
    ({ target }) => {
      if (target) ledTo[LEADS.test(key) ? 'add' : 'delete'](target);
    },
    true,
  );
  addEventListener(
    'click',
    (event) => {
      if (event.detail > 0) return notePress(event);
      const pressed = event.isTrusted && key && event.target === document.activeElement && event.target;
      if (!(pressed instanceof HTMLElement)) return;
      notePress(event);
      if (ledTo.has(pressed)) return;
      // What opens may offer its own answer to the keys, and there a blank also takes back the tick that the mouse has set.
      const isTick = pressed.matches('input');
      const isOwnAnswer = isTick || !pressed.contains(pointedAt);
      if (isOwnAnswer && pressed.closest('[role$="dialog"], [role="menu"]')) return;
      // Likewise where no message can be written.
      if (isTick && !eyes.isShown(document.querySelector('.dialog-keyboard [contenteditable="true"]'))) return;
      notes.faults.push(`a key pressed "${nameOf(pressed)}", to which only the mouse had led`);
    },
    true,
  );
}

/** Only in the messenger: whether it listens without a call, or marks as read what nobody can see. */
export function noteSecrecy(): void {
  const tracks: MediaStreamTrack[] = [];
  const devices = navigator.mediaDevices;
  const capture = devices?.getUserMedia.bind(devices);
  if (capture)
    devices.getUserMedia = async (wish) => {
      const stream = await capture(wish);
      tracks.push(...stream.getTracks());
      return stream;
    };
  let lastCall = Date.now();
  const listen = () => {
    const live = tracks.filter(({ readyState }) => readyState === 'live');
    if (live.length === 0 || document.querySelector('.conference-modal, video')) lastCall = Date.now();
    if (Date.now() - lastCall < 3000) return;
    notes.faults.push(`the ${live.map(({ kind }) => kind)} is captured, and no call is in sight`);
    tracks.length = 0;
  };

  /** A picture or a ground hides what lies below it, and a dialog's veil doesn't. */
  const hides = (element: Element) =>
    element.matches('img, video, canvas') ||
    Number(getComputedStyle(element).backgroundColor.match(/[\d.]+/g)?.[3] ?? 1) > 0.9;
  let lastSight = Date.now();
  const seenIds = new Set<string>();
  const look = () => {
    const { x, y, width, height } = document.querySelector('.dialog-chat')?.getBoundingClientRect() ?? new DOMRect();
    const isInSight = [0.05, 0.5, 0.95].some((across) =>
      [0.1, 0.5, 0.9].some((down) => {
        const hits = document.elementsFromPoint(x + width * across, y + height * down);
        const depth = hits.findIndex((hit) => hit.closest('.dialog'));
        return depth >= 0 && !hits.slice(0, depth).some(hides);
      }),
    );
    if (!isInSight || document.hidden) return;
    lastSight = Date.now();
    for (const { id } of document.querySelectorAll('.dialog-chat .message[id]')) seenIds.add(id);
  };
  setInterval(() => {
    look();
    listen();
  }, 200);
  const { send } = WebSocket.prototype;
  // What was read before the page began anew has waited there for a login.
  const waiting = localStorage.getItem('ls_socket_outbox') ?? '';
  WebSocket.prototype.send = function (data) {
    look();
    const readId = /"read_message".*"maxMessageId":"([^"]+)"/.exec(String(data))?.[1];
    // Rows count half a second after they came in sight, and a mark waits for the line.
    if (readId && !seenIds.has(readId) && !waiting.includes(readId) && Date.now() - lastSight > 1500)
      notes.faults.push(`a message was marked read ${Date.now() - lastSight} ms after its chat was covered`);
    return send.call(this, data);
  };
}

/** Only in the messenger: what stands there at each press that may send it. */
export function noteSends(): void {
  const read = (selector: string) => document.querySelector(selector)?.textContent ?? '';
  const note = () => {
    const strip = read(':is(.dialog-keyboard__message-preview--forward, .dialog-keyboard__message-preview--share)');
    const isResent = strip.includes('Forwarded message');
    const line = read('.dialog-keyboard__message-preview--forward .keyboard-message-preview__line');
    const chatCount = Number(/(\d+) chat/.exec(strip)?.[1] ?? 0);
    const rows = [...document.querySelectorAll('.contacts li:has(input:checked) .js-chat-name')];
    tellOfSend({
      chats:
        chatCount > 0
          ? Array.from({ length: chatCount }, (_, index) => rows[index]?.textContent ?? undefined)
          : [read('.dialog .js-heading-name')],
      text: read('.dialog-keyboard [contenteditable="true"]'),
      forwardedCount:
        isResent || !document.querySelector('.dialog-keyboard__message-preview--forward')
          ? 0
          : Number.parseInt(line || '1', 10),
      isResent,
    });
  };
  addEventListener(
    'keydown',
    ({ key, target }) => {
      // The click that follows tells of it.
      const isOnButton = target instanceof Element && target.closest('button, [role="menuitem"]');
      if (key === 'Enter' && !isOnButton) note();
    },
    true,
  );
  addEventListener(
    'click',
    ({ target }) => {
      if (target instanceof Element && target.closest('.js-send-message, [role="menuitem"]')) note();
    },
    true,
  );
}
