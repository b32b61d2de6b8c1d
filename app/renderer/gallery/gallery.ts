/*
 * Draws what the address asks for after its '#': the index, one page with all its states, a single
 * scene, or the figures of a benchmark. The route is read once at load, and the functions below
 * share it, so a new route means a reload. When drawing ends, the body's data-gallery attribute
 * says 'ready' or holds the error, which lets a driver of the page wait for either.
 */
import { Theme } from '../../shared/records';
import type { GalleryExample } from '../../ui/GalleryPage';
import { openStage, type Stage } from '../testing/openStage';
import { benchmarks, galleryPages } from './catalogue';
import './gallery.css';

/**
 * '#kit/Button/open?lang=ru' gives the path 'kit/Button/open' and the query 'lang=ru'. Without a
 * hash the path is empty and name is undefined, which leads to the index.
 */
const [path = '', query] = location.hash.slice(1).split('?');
const [section, name, scene] = path.split('/').map(decodeURIComponent);
const options = new URLSearchParams(query);

// A fresh page for every route: examples may leave open whatever they opened.
addEventListener('hashchange', () => location.reload());

show().then(
  () => document.body.setAttribute('data-gallery', 'ready'),
  (error) => {
    document.body.setAttribute('data-gallery', String(error));
    // Thrown again so that the console reports it as well.
    throw error;
  },
);

async function show(): Promise<void> {
  const stage = await openStage({ language: options.get('lang') === 'ru' ? 'ru' : 'en' });
  document.documentElement.dataset.theme = options.get('theme') ?? 'classic';
  const sheet = element(stage.page, 'main', 'gallery');
  if (section === 'bench') await runBenchmark(sheet);
  else if (name) await showPage(stage, sheet, name);
  else showIndex(sheet);
  // A frame's callbacks run before that frame is painted, so it takes the second one to know that
  // the first has been drawn.
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
  await document.fonts.ready;
}

function showIndex(sheet: HTMLElement): void {
  showHeading(sheet, 'Gallery');
  const list = element(sheet, 'nav', 'gallery__index');
  for (const page of galleryPages.keys()) link(list, page, `kit/${page}`);
}

async function showPage(stage: Stage, sheet: HTMLElement, page: string): Promise<void> {
  const load = galleryPages.get(page);
  if (!load) throw new Error(`The gallery has no page "${page}"`);
  const { states = {}, scenes = {} } = await load();

  // A scene gets the whole sheet, with no heading or links around it.
  if (scene) return draw(stage, scenes[scene], sheet);
  showHeading(sheet, page);
  const sceneList = element(sheet, 'nav', 'gallery__scenes');
  for (const title of Object.keys(scenes)) link(sceneList, title, `kit/${page}/${title}`).dataset.scene = title;
  for (const [title, example] of Object.entries(states)) {
    const state = element(sheet, 'section', 'gallery__state');
    element(state, 'h2', 'gallery__title').textContent = title;
    // Waits for each example, so that the next one starts only when this one has been drawn.
    await draw(stage, example, element(state, 'div', 'gallery__place'));
  }
}

async function draw(stage: Stage, example: GalleryExample | undefined, place: HTMLElement): Promise<void> {
  if (!example) throw new Error(`The page has no scene "${scene}"`);
  // An example may fill the place itself and return nothing; only returned content goes through
  // the stage.
  const content = await example(place);
  if (content) stage.render(content, place);
}

async function runBenchmark(sheet: HTMLElement): Promise<void> {
  // The loader yields the module's default export, which is itself the function that measures.
  const measure = await benchmarks.get(name ?? '')?.();
  if (!measure) throw new Error(`The gallery has no benchmark "${name}"`);
  sheet.hidden = true;
  const figures = await measure();
  sheet.hidden = false;
  element(sheet, 'pre', 'gallery__figures').textContent = JSON.stringify(figures, null, 2);
}

function showHeading(sheet: HTMLElement, title: string): void {
  const heading = element(sheet, 'header', 'gallery__heading');
  element(heading, 'h1', 'typography-header-22-bold').textContent = title;
  link(heading, 'All pieces', 'kit');
  // Leads to the current path, so that a change of theme or language stays on the same page or
  // scene.
  for (const theme of Object.values(Theme)) link(heading, theme, path, { theme });
  for (const lang of ['en', 'ru']) link(heading, lang, path, { lang });
}

function link(parent: Element, text: string, route: string, changes: Record<string, string> = {}): HTMLElement {
  const anchor = element(parent, 'a', 'gallery__link');
  anchor.textContent = text;
  // Later entries win: with 'theme=classic&lang=ru' in the address, a change of { lang: 'en' }
  // gives 'theme=classic&lang=en'.
  anchor.href = `#${route}?${new URLSearchParams({ ...Object.fromEntries(options), ...changes })}`;
  return anchor;
}

function element<Tag extends keyof HTMLElementTagNameMap>(parent: Element, tag: Tag, className: string) {
  return parent.appendChild(Object.assign(document.createElement(tag), { className }));
}
