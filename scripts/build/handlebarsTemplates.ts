import Handlebars from 'handlebars';
import type { Plugin } from 'vite';

/** Compiles "*.hbs" at build time: the pages' content policy forbids code from text. */
export function handlebarsTemplates(): Plugin {
  return {
    name: 'handlebars-templates',
    transform(source, id) {
      if (!id.endsWith('.hbs')) return null;
      const compiled = Handlebars.precompile(source, { preventIndent: true });
      return {
        code: `import Handlebars from 'handlebars/runtime';\nexport default Handlebars.template(${compiled});`,
        map: null,
      };
    },
  };
}
