import type { Root } from 'react-dom/client';
import { prepareComponentTree } from '../components/islands';
import { ModalInitializer } from '../components/kit/modals';
import { ProjectTemplate } from '../containers/page-frame';
import { AppInitializer } from './AppInitializer';

const ROOT_ID = 'component-root';

function findOrCreate(id: string, parent: Element): HTMLElement {
  const found = document.getElementById(id);
  if (found) return found;
  const created = Object.assign(document.createElement('div'), { id, className: id });
  parent.prepend(created);
  return created;
}

export function rootContainer(): HTMLElement {
  return findOrCreate(ROOT_ID, document.body);
}

export function pageContainerElement(): HTMLElement {
  return findOrCreate('page', rootContainer());
}

/** Resolves once the frame's containers stand in the document. */
export async function mountPageFrame(): Promise<Root> {
  const { componentRoot, renderComponentTree } = prepareComponentTree({
    container: rootContainer(),
    component: ProjectTemplate,
    initializer: AppInitializer,
    modals: ModalInitializer,
  });
  await renderComponentTree();
  return componentRoot;
}
