import * as tables from './tables';

export * from './tables';

/** All tables in one read-only object, for templates and the service key. Code imports a table by its name. */
export const consts = Object.freeze({ ...tables });

declare module '../injector' {
  interface PageServices {
    consts: typeof consts;
  }
}
