const EVENTS = ['mousedown', 'mouseup', 'click', 'dblclick'] as const;
const ROW = 'li, tr, [role="listitem"], [role="row"]';
const PLACE = `${ROW}, [role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"]`;
const ROLES = '[role="button"], [role^="menuitem"], [role="option"], [role="switch"], [role="tab"]';
const CONTROL = `a, button, input, label, select, summary, textarea, ${ROLES}`;
const STATES = ['aria-expanded', 'aria-pressed', 'aria-checked', 'aria-selected', 'data-step'];

interface Hit {
  target: Element;
  place: Element | null;
  /** All of the list, for a row: another that slides into its place may look like it. */
  rows: Element[];
  control: Element | null;
  /** What a control, or else the whole row, says of itself. */
  marks: string;
}

function hitAt(target: Element): Hit {
  const place = target.closest(PLACE);
  const control = target.closest(CONTROL);
  const marked = control ?? place;
  const states = STATES.map((state) => marked?.getAttribute(state));
  return {
    target,
    place,
    rows: place?.matches(ROW) ? [...(place.parentElement?.children ?? [])] : [],
    control,
    marks: [control?.ariaLabel ?? control?.textContent, marked?.matches(':checked, :has(:checked)'), ...states].join(),
  };
}

/** What has been drawn anew meanwhile is the same to the user. */
const isRedrawn = (before: Element, now: Element) => !before.isConnected && before.textContent === now.textContent;

function isSamePlace({ place, rows }: Hit, now: Hit): boolean {
  if (place === now.place) return true;
  // A new dialog asks something new, whatever it says.
  if (!place || !now.place || rows.length === 0) return false;
  return !rows.includes(now.place) && isRedrawn(place, now.place);
}

function isSame(before: Hit, now: Hit): boolean {
  if (now.control?.matches('[data-always-acts]') && now.control === before.control) return true;
  if (!isSamePlace(before, now) || !before.control !== !now.control || before.marks !== now.marks) return false;
  return now.control !== null || before.target === now.target || isRedrawn(before.target, now.target);
}

/**
 * Many people double-click everything, and the first half may already bring something else under the mouse: another
 * chat, the next row, the opposite of what was pressed. So the second half is felt only by what felt the first. What
 * ends a recording of the user, or a period that was begun, feels each press (`data-always-acts`), and so does the
 * bar of the pins. Returns the undo.
 */
export function keepDoubleClicksTogether(): () => void {
  let felt: Hit | undefined;
  let isStray = false;
  const follow = (event: MouseEvent) => {
    if (event.type === 'mousedown') {
      const hit = hitAt(event.target as Element);
      isStray = event.detail > 1 && felt !== undefined && !isSame(felt, hit);
      if (!isStray) felt = hit;
    }
    // A click without a press comes from a key or from code.
    if (!isStray || event.detail === 0) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const controller = new AbortController();
  for (const type of EVENTS) addEventListener(type, follow, { capture: true, signal: controller.signal });
  return () => controller.abort();
}
