/*
 * Puts the icon table and a function that builds its registry into a service container.
 */
import { IconRegistry } from './IconRegistry';
import { iconList } from './iconList';

interface ServiceContainer {
  get(key: 'icon.list'): typeof iconList;
  set(key: 'icon.list', value: typeof iconList): unknown;
  set(key: 'icon.registry', create: () => IconRegistry): unknown;
}

export const iconServiceProvider = {
  register(container: ServiceContainer): void {
    container.set('icon.list', iconList);
    // The list is read when this function runs, not at registration.
    container.set('icon.registry', () => new IconRegistry(container.get('icon.list')));
  },
};
