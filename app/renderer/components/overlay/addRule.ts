type Declarations = string | Record<string, string | number>;

function toText(declarations: Declarations): string {
  if (typeof declarations === 'string') return declarations;
  return Object.entries(declarations)
    .map(([name, value]) => {
      const property = name.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`);
      return `${property}:${name === 'content' ? quote(String(value)) : value}; `;
    })
    .join('');
}

const quote = (text: string) => `"${text.replace(/["\\]/g, '\\$&').replace(/\n/g, '\\a ')}"`;

/** Adds a rule to a style sheet: the way to style a pseudo-element, which no element style reaches. */
export function addRule(selector: string, declarations: Declarations, sheet = document.styleSheets[0]): Window {
  sheet?.insertRule(`${selector} { ${toText(declarations)} }`, sheet.cssRules.length);
  return window;
}
