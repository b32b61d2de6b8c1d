// What can be seen on the screen. Each function runs inside the page and needs nothing but its own body and the `eyes`.

export interface Thing {
  kind: 'chat' | 'message' | 'field' | 'entry' | 'button';
  name: string;
  x: number;
  y: number;
}

declare global {
  var eyes: {
    selectors: Record<Thing['kind'], string>;
    isShown(element?: Element | null): boolean;
    /** The thing that a press on this element means. */
    thingAt(element: Element): Thing | undefined;
  };
}

/** In every window, from its first line on. */
export function openEyes(): void {
  const selectors = {
    chat: '.contacts li[tabindex]',
    message: '.message[id] .message__babble',
    field: 'input:not([type]), input[type="text"], input[type="search"], textarea, [contenteditable="true"]',
    entry: '[role="menuitem"], [role="option"], [role="tab"]',
    button: 'button, a[href], [role="button"], [role="checkbox"], [role="switch"], input',
  };
  const kinds = Object.keys(selectors) as Thing['kind'][];
  globalThis.eyes = {
    selectors,
    isShown(element) {
      const { x, y, width, height } = element?.getBoundingClientRect() ?? new DOMRect();
      const hit = width * height > 0 && document.elementFromPoint(x + width / 2, y + height / 2);
      return Boolean(hit && element?.contains(hit));
    },
    thingAt(inner) {
      const element = inner.closest<HTMLElement>(Object.values(selectors).join());
      const kind = kinds.find((each) => element?.matches(selectors[each]));
      if (!element || !kind) return undefined;
      const { title, dataset, textContent, className, ariaLabel } = element;
      const own = element.querySelector('.contact-header__name')?.textContent ?? ariaLabel;
      const around = element.closest('label, li')?.textContent;
      const names = [own, title, dataset.melboTitle, textContent, around, className];
      const name = (names.find((each) => each?.trim()) ?? element.tagName).trim().replace(/\s+/g, ' ').slice(0, 40);
      const box = element.getBoundingClientRect();
      return { kind, name, x: box.x + Math.min(box.width / 2, 200), y: box.y + Math.min(box.height / 2, 30) };
    },
  };
}

/** All that a mouse could press just now: in sight, and covered by nothing. */
export function lookAround(): Thing[] {
  return [...document.querySelectorAll(Object.values(eyes.selectors).join())].flatMap((element) => {
    // The window's own frame is another person's business.
    const thing = element.closest('.title-bar, [inert], :disabled') ? undefined : eyes.thingAt(element);
    const hit = thing && document.elementFromPoint(thing.x, thing.y);
    return hit && element.contains(hit) ? thing : [];
  });
}

export interface Writing {
  /** The chat whose name stands above the history. */
  chat: string;
  /** Where letters go, as far as anybody can see. Nowhere while a menu or a dialog without a field is open. */
  place?: 'composer' | 'other field';
  hasCaret: boolean;
  /** It goes along with a forward, perhaps to other chats. */
  isComment: boolean;
  /** Of a message, which Escape leaves as it was. */
  isEdit: boolean;
  isInCall: boolean;
  /** What all fields hold, the composer's first. */
  texts: string[];
}

export function lookAtWriting(): Writing {
  const read = (field: Element) => ('value' in field ? String(field.value) : (field.textContent ?? ''));
  const composer = document.querySelector('.dialog-keyboard [contenteditable="true"]');
  const fields = [...document.querySelectorAll(eyes.selectors.field)].filter(
    (field) => field !== composer && field.matches(':read-write'),
  );
  const active = document.activeElement;
  const isBusy = [...document.querySelectorAll('[role="menu"], [role="dialog"], [role="alertdialog"]')].some(
    eyes.isShown,
  );
  const isOther = fields.some((field) => field === active && eyes.isShown(field));
  const isComposer = eyes.isShown(composer) && (active === composer || !isBusy);
  return {
    chat: document.querySelector('.dialog .js-heading-name')?.textContent ?? '',
    place: isOther ? 'other field' : isComposer ? 'composer' : undefined,
    hasCaret: isOther || active === composer,
    isComment:
      document.querySelector('[class*="message-preview--forward"], [class*="message-preview--share"]') !== null,
    isEdit: document.querySelector('[class*="message-preview--edit"]') !== null,
    isInCall: document.querySelector('.conference-modal') !== null,
    texts: [composer, ...fields].map((field) => (field ? read(field) : '')),
  };
}

/** What the lists say, to be held against the server. */
export function lookAtLists() {
  const rows = [...document.querySelectorAll('[aria-label="Chats"] li:has(.js-chat-name)')].map((row) => ({
    name: row.querySelector('.js-chat-name')?.textContent ?? '',
    unread: row.querySelector('.js-contact-notification')?.textContent?.trim() ?? '0',
  }));
  const messages = [...document.querySelectorAll('.dialog-chat .message[id]:not([id^="_"])')].map((row) => ({
    id: row.id,
    text: row.querySelector('.message__message-text')?.textContent ?? '',
    reactionCount: [...row.querySelectorAll('.reaction-counter__counter')].reduce(
      (sum, { textContent }) => sum + Number(textContent),
      0,
    ),
    isPinned: Boolean(row.querySelector('.message__footer-status-icon--pin')),
  }));
  const textsWith = (mark: string) =>
    [...document.querySelectorAll(`.dialog-chat .message[id]:has(.message__footer-status-icon--${mark})`)].flatMap(
      (row) => row.querySelector('.message__message-text')?.textContent || [],
    );
  const unsent = { underWay: textsWith('extra'), failed: textsWith('error') };
  return { rows, unsent, messages: messages.sort((one, other) => (one.id < other.id ? -1 : 1)) };
}

/** The photo that covers the window, if any, and whether arrows lead on from it. */
export function lookAtPhoto() {
  const address = document.querySelector('.media-gallery__image')?.getAttribute('src');
  const leadsTo = (side: string) =>
    document.querySelector(`.js-${side}-image:not(.media-view__round--absent)`) !== null;
  return address && { file: address.split('/').at(-1) ?? '', hasNext: leadsTo('next'), hasPrevious: leadsTo('prev') };
}

/** The whole lists, the open history and the info panel, in words and marks, by what each is about. */
export function lookAtAll(): Record<string, string> {
  const read = (row: Element) => {
    const marks = [...row.querySelectorAll('[role="img"][aria-label]')].filter((mark) => !mark.closest('[hidden]'));
    return [row.textContent.replace(/\s+/g, ' ').trim(), ...marks.map(({ ariaLabel }) => ariaLabel)].join(' | ');
  };
  // To choose where a forward goes, there are other rows.
  const rows = document.querySelector('.handle-blur--active, .js-contacts-checkbox:not([hidden])')
    ? []
    : [...document.querySelectorAll('[aria-label="Chats"] li:has(.js-chat-name)')];
  const names = rows.map((row) => row.querySelector('.js-chat-name')?.textContent ?? '');
  const heading = document.querySelector('.dialog .js-heading-name')?.textContent ?? '';
  // A sound that has been begun tells how far it has come, which a new page has forgotten.
  const messages = [...document.querySelectorAll('.dialog-chat .message[id]:not(:has(.audio-progress-bar--active))')];
  const calls = [...document.querySelectorAll('[aria-label="Calls"] li:has(.js-chat-name)')];
  const panel = document.querySelector<HTMLElement>('.info-panel-wrapper .info-panel-inn');
  // Farther down, only the rows that are in sight are drawn.
  let isAtTop = rows.length > 0;
  for (let around = rows[0]?.parentElement; around; around = around.parentElement) isAtTop &&= around.scrollTop === 0;
  // A text that has not been sent has raised its chat in this page alone.
  const isOrderLasting = isAtTop && rows.every((row) => !row.querySelector('[aria-label="Not sent"]'));
  return Object.fromEntries([
    ['chat', heading],
    ...(isOrderLasting ? [['the order of the chats', names.slice(0, 8).join()]] : []),
    ...rows.flatMap((row, index) =>
      // Nobody tells a new page who has begun to write.
      row.querySelector('.message-preview__text--typing') ? [] : [[`the chat ${names[index]}`, read(row)]],
    ),
    ...calls.map((row) => [`the calls with ${row.querySelector('.js-chat-name')?.textContent}`, read(row)]),
    ...(eyes.isShown(panel?.querySelector('.js-panel-title'))
      ? [[`the info panel of ${heading}`, panel?.textContent.replace(/\s+/g, ' ')]]
      : []),
    ...messages.map((message) => [`the message ${message.id} in ${heading}`, read(message)]),
  ]);
}
