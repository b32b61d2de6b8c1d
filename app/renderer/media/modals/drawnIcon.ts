import { injector } from '../../core/injector';

/** An icon of the templates as the content of an element, so that the drawer's viewers wear what the history's do. */
export function drawnIcon(name: string, namespace: string) {
  return { dangerouslySetInnerHTML: { __html: String(injector.get('icon.registry').get(name, namespace, { name })) } };
}
