import type { Plugin, Rolldown } from 'vite-8';
import { MESSENGER } from './messengerFirst';

const COMPILE_ALL = '//# allFunctionsCalledOnLoad\n';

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
      const chunks = Object.values(bundle).filter((file): file is Rolldown.OutputChunk => file.type === 'chunk');
      const messenger = chunks.find(({ facadeModuleId }) => facadeModuleId === MESSENGER);
      for (const chunk of chunks) {
        if (messenger?.imports.includes(chunk.fileName)) chunk.code = COMPILE_ALL + chunk.code;
      }
    },
  };
}
