import { openTrap, setPartInReach } from '../focus';
import { contentTop, viewportSize } from '../view';
import { holeOver } from './holeOver';
import './reach.css';

const DIALOGS = 'main-modal';
const LAYERS = [DIALOGS, 'overlay-container', 'context-menu-wrapper'];
const PANELS = `#${DIALOGS} :is(.popup-layout, .ui-backdrop) > :not(.popup-layout)`;

/** Whether dialogs are open, and whether one of them needs the place where the part lies. */
export type DialogSight = 'none' | 'beside' | 'over';

interface Part {
  /** Holds the part, wherever that moves. */
  el: HTMLElement;
  find(): HTMLElement | null;
  /** It lies at the window's upper edge, and dialogs begin below it. Elsewhere it has to give way. */
  isAtEdge(): boolean;
  onDialogs(sight: DialogSight): void;
  /** Something begins to lie over the page, be it a menu, or there is nothing more. */
  onCover?(isCovered: boolean): void;
}

/**
 * Leaves a hole over a part of the page in every dialog, menu and backdrop, so that the user sees and uses it at any time.
 * The keyboard stays in the dialog at a click, and gets to the part by Tab. Answers the way to stop.
 */
export function keepInReach({ el, find, isAtEdge, onDialogs, onCover }: Part): () => void {
  const layers = LAYERS.flatMap((id) => document.getElementById(id) ?? []);
  const listening = new AbortController();
  const { signal } = listening;
  let frame = 0;
  let sight: DialogSight = 'none';
  let isCovered = false;

  function look(rect: DOMRect | undefined): DialogSight {
    const panels = [...document.querySelectorAll(PANELS)].filter((panel) => panel.checkVisibility());
    if (panels.length === 0) return 'none';
    return rect && panels.some((panel) => overlap(panel.getBoundingClientRect(), rect)) ? 'over' : 'beside';
  }

  // A banner, a player in the header or a scrolled column moves the part without a word to anybody. So it is looked up with
  // every frame, for as long as something lies over the page.
  function follow(): void {
    cancelAnimationFrame(frame);
    const [before, wasCovered] = [sight, isCovered];
    isCovered = layers.some((layer) => layer.childElementCount > 0);
    if (isCovered !== wasCovered) onCover?.(isCovered);
    sight = look(measure(find()));
    if (sight !== before) onDialogs(sight);
    // It may have moved by now.
    leaveHole(isCovered ? find() : null, isAtEdge());
    if (isCovered) frame = requestAnimationFrame(follow);
  }

  const observer = new MutationObserver(follow);
  for (const layer of layers) observer.observe(layer, { childList: true });
  const letGo = setPartInReach(find);
  // It presses the tool that has the focus, and must not submit the dialog, too.
  el.addEventListener('keydown', (event) => event.key === 'Enter' && openTrap() && event.stopPropagation(), { signal });
  follow();

  return () => {
    cancelAnimationFrame(frame);
    observer.disconnect();
    letGo();
    listening.abort();
    leaveHole(null, false);
  };
}

function measure(part: HTMLElement | null): DOMRect | undefined {
  const rect = part?.getBoundingClientRect();
  return rect && rect.width * rect.height > 0 ? rect : undefined;
}

function overlap(one: DOMRect, other: DOMRect): boolean {
  return one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom;
}

function leaveHole(part: HTMLElement | null, needsRoom: boolean): void {
  const rect = measure(part);
  const window = viewportSize();
  const radius = part ? Number.parseFloat(getComputedStyle(part).borderRadius) || 0 : 0;
  const edges = rect && [rect.top, window.width - rect.right, window.height - rect.bottom, rect.left];
  write('--reach-hole', rect && holeOver(rect, radius));
  // The shade begins a pixel inside: between two soft edges the page would shine through.
  write('--reach-inset', edges?.map((edge) => `${edge + 1}px`).join(' '));
  write('--reach-radius', rect && `${radius}px`);
  write('--reach-room', rect && needsRoom && `${rect.bottom - contentTop()}px`);
}

function write(name: string, value: string | false | undefined): void {
  const { style } = document.documentElement;
  if (style.getPropertyValue(name) === (value || '')) return;
  if (value) style.setProperty(name, value);
  else style.removeProperty(name);
}
