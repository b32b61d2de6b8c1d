import type { Plugin } from 'vite-8';

const COMPILE_ALL = '//# allFunctionsCalledOnLoad\n';
/** Lies among the libraries, in the messenger's scripts as in those of the small windows. */
const MARK = '/node_modules/react-dom/';

/**
 * The engine keeps the compiled form of a script from the moment at which its modules have run. What the first page calls
 * only later is not in there, and was compiled anew at each start, one function after the other: 2,000 of them, for a
 * tenth of the page's time. The libraries below the messenger are therefore compiled whole. The messenger's own
 * code is not, because most of it is for later. Measured: a start would gain 20 ms more, and the first two after each update
 * lose 130.
 */
export function compiledWhole(): Plugin {
  return {
    name: 'compiled-whole',
    enforce: 'post',
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk' && file.moduleIds.some((id) => id.includes(MARK)))
          file.code = COMPILE_ALL + file.code;
      }
    },
  };
}
