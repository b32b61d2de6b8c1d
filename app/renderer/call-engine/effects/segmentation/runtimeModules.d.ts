declare module '@litertjs/core/wasm/*.js' {
  /** What the runtime's loader looks for under the global name "ModuleFactory". */
  const createModule: (options: object) => Promise<object>;
  export default createModule;
}
