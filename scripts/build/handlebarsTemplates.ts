/*
 * Turns each Handlebars template into a module that exports the precompiled template passed
 * through `keepHelpers`, so that only the Handlebars runtime is imported.
 */
import { dirname, join, relative, sep } from 'node:path';
import Handlebars from 'handlebars';
import { projectFolder } from '../paths';

const KEEPER = join(projectFolder, 'app/renderer/components/template-helpers/keepHelpers.ts');

/** Compiles "*.hbs" at build time: the pages' content policy forbids code from text. */
export function handlebarsTemplates() {
  return {
    name: 'handlebars-templates',
    transform(source: string, id: string) {
      if (!id.endsWith('.hbs')) return null;
      return { code: compileTemplate(source, id), map: null };
    },
  };
}

export function compileTemplate(source: string, file: string): string {
  const compiled = Handlebars.precompile(source, { preventIndent: true });
  // Import paths need forward slashes on Windows too. A template in `app/renderer/a` gets
  // `./../components/template-helpers/keepHelpers.ts`.
  const keeper = `./${relative(dirname(file), KEEPER).split(sep).join('/')}`;
  return [
    `import Handlebars from 'handlebars/runtime';`,
    `import { keepHelpers } from '${keeper}';`,
    `export default keepHelpers(Handlebars.template(${compiled}));`,
  ].join('\n');
}
