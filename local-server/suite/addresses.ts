import type { Call } from '../core';

export type ModuleName = 'Ombra' | 'Cordo' | 'Pintel' | 'Calendar' | 'Mail';

type Asker = Pick<Call, 'state' | 'origin'>;

/** Under the host name by which the asker knows the server, so that one cookie serves them all. */
export function addressOf({ state, origin }: Asker, module: ModuleName): string {
  const address = new URL(origin);
  address.port = String(module === 'Cordo' ? state.port : state.sitePorts.get(module));
  return address.origin;
}

export function documentAddress(asker: Asker, { id, uid = '' }: { id?: number; uid?: string }): string {
  return `${addressOf(asker, 'Ombra')}/doc.html?${new URLSearchParams(id ? { id: String(id) } : { uid })}`;
}
