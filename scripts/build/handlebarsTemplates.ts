import Handlebars from 'handlebars';
import type { Plugin } from 'vite';

/** Compiles "*.hbs" at build time: the pages' content policy forbids code from text. */
export function handlebarsTemplates(): Plugin {
  return {
    name: 'handlebars-templates',
    transform(source, id) {
      if (!id.endsWith('.hbs')) return null;
      return { code: compileTemplate(source), map: null };
    },
  };
}

export function compileTemplate(source: string): string {
  const compiled = Handlebars.precompile(source, { preventIndent: true });
  return `import Handlebars from 'handlebars/runtime';\nexport default Handlebars.template(${compiled});`;
}
