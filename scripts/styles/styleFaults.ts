interface SourceFile {
  /** From the project's folder, with forward slashes. */
  path: string;
  text: string;
}

const THEME_SHEET = 'app/ui/theme/theme.css';

const COLOUR_NAMES =
  'white|black|gr[ae]y|silver|red|maroon|orange|yellow|gold|green|lime|olive|teal|aqua|cyan|blue|navy|purple|magenta|' +
  'fuchsia|violet|indigo|pink|brown|beige|ivory|crimson|coral|tomato|salmon|whitesmoke|gainsboro|' +
  '(?:light|dark|medium|pale|deep|dim|slate|steel|sky|royal|dodger)\\w*(?:gr[ae]y|red|green|blue|pink|orange|yellow)';
const COLOUR = new RegExp(
  `#[0-9a-f]{3,8}\\b|\\b(?:rgba?|hsla?|hwb|(?:ok)?l(?:ab|ch)|color)\\(|(?<![\\w-])(?:${COLOUR_NAMES})(?![\\w-])`,
  'gi',
);

/** A selector is followed by a brace, a value by a semicolon. */
const VALUE = /[\w-]+\s*:[^;{}]*(?=[;}])/g;
const NO_COLOURS = /\/\*[\s\S]*?\*\/|"[^"\n]*"|url\([^)]*\)/g;
/** In a rule, in a style record, or by a call. */
const DECLARED = /(?<![\w-])(--[\w-]+)'?\s*:|(?:setProperty|\.css)\(\s*'(--[\w-]+)',/g;
/** With its end: a name that code puts together is not known here. */
const USED = /var\((--[\w-]+)(?=\s*[,)])/g;

const isSheet = ({ path }: SourceFile) => path.endsWith('.css');
const lineAt = (text: string, index: number) => text.slice(0, index).split('\n').length;
const blankOut = (text: string) => text.replace(NO_COLOURS, (part) => part.replace(/[^\n]/g, ' '));

function colourFaults({ path, text }: SourceFile): string[] {
  return [...blankOut(text).matchAll(VALUE)].flatMap((value) =>
    [...value[0].matchAll(COLOUR)].map(
      ([colour]) =>
        `${path}:${lineAt(text, value.index)} names the colour "${colour}": use a variable of ${THEME_SHEET}`,
    ),
  );
}

const declaredNames = ({ text }: SourceFile) => [...text.matchAll(DECLARED)].map((match) => match[1] ?? match[2]);

/** One line for each colour that a sheet names outside the theme, and for each variable that nothing declares. */
export function styleFaults(files: SourceFile[]): string[] {
  const declared = new Set(files.flatMap(declaredNames));
  return files.flatMap((file) => [
    ...(isSheet(file) && file.path !== THEME_SHEET ? colourFaults(file) : []),
    ...[...file.text.matchAll(USED)]
      .filter(([, name = '']) => !declared.has(name))
      .map((use) => `${file.path}:${lineAt(file.text, use.index)} uses ${use[1]}, which nothing declares`),
  ]);
}
