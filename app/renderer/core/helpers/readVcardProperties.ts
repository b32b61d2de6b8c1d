export interface VcardProperty {
  /** In lower case, without its group. */
  name: string;
  /** Names in lower case. A bare word of version 2.1, such as WORK, is a name with an empty value. */
  parameters: [name: string, value: string][];
  /** The value, split at its unescaped semicolons. */
  parts: string[];
  isQuotedPrintable: boolean;
}

interface FoldedLine {
  pieces: string[];
  isQuotedPrintable: boolean;
}

/**
 * Joins folded lines, and the lines of a quoted-printable value that end in a soft break. Each at its end alone: a card
 * may come from anybody, and may be nothing but folds.
 */
function unfold(text: string): string[] {
  const lines: FoldedLine[] = [];
  for (const line of text.split(/\r\n|\r|\n/)) {
    const { pieces = [], isQuotedPrintable = false }: Partial<FoldedLine> = lines.at(-1) ?? {};
    const end = pieces.at(-1) ?? '';
    if (isQuotedPrintable && end.endsWith('=')) pieces.splice(-1, 1, end.slice(0, -1), line.trim());
    else if (pieces[0] && /^[ \t]/.test(line)) pieces.push(line.slice(1));
    else lines.push({ pieces: [line], isQuotedPrintable: /^[^:]*QUOTED-PRINTABLE/i.test(line) });
  }
  return lines.map(({ pieces }) => pieces.join(''));
}

function splitAtSemicolons(text: string): string[] {
  const parts = [''];
  for (const [token, escaped] of text.matchAll(/\\([\\,;nN])|[^\\;]+|./gs)) {
    if (token === ';') parts.push('');
    else parts[parts.length - 1] += escaped?.replace(/n/i, '\n') ?? token;
  }
  return parts;
}

function readParameter(parameter: string): [string, string] {
  const [name = '', ...value] = parameter.split('=');
  return [name.toLowerCase(), value.join('=')];
}

/** The properties of a vCard text in their order. Lines that are no property are skipped. */
export function readVcardProperties(text: string): VcardProperty[] {
  return unfold(text).flatMap((line) => {
    const colon = line.indexOf(':');
    if (colon < 0) return [];
    const [groupedName = '', ...parameterTexts] = splitAtSemicolons(line.slice(0, colon));
    return {
      name: groupedName.slice(groupedName.lastIndexOf('.') + 1).toLowerCase(),
      parameters: parameterTexts.map(readParameter),
      parts: splitAtSemicolons(line.slice(colon + 1)),
      isQuotedPrintable: parameterTexts.some((parameter) => /^(?:ENCODING=)?QUOTED-PRINTABLE$/i.test(parameter)),
    };
  });
}
