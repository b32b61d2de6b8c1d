import type { TemplateDelegate } from 'handlebars';

interface Prepared {
  _setup(options: object): void;
}

/**
 * For every compiled template. The library wraps all helpers anew at each drawing, which took as long as drawing a list
 * row's texts. They never change, so a template keeps them until it is drawn as a part of another one.
 */
export function keepHelpers<Context>(template: TemplateDelegate<Context>): TemplateDelegate<Context> {
  const prepared = template as unknown as Prepared;
  const setUp = prepared._setup;
  let hasHelpers = false;
  prepared._setup = (options) => {
    const isPlain = Object.keys(options).length === 0;
    if (!isPlain || !hasHelpers) setUp(options);
    hasHelpers = isPlain;
  };
  return template;
}
