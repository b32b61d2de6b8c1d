const OPENING = /\bfrom |^@?import |\bimport\(|\bimport\.meta\.glob(?:<.*>)?\(\[?/;
const GAP = /(?:\s|\/\*.*?\*\/|\/\/.*\n)*/;
const imported = new RegExp(`(?:${OPENING.source})${GAP.source}(['"\`])(?<name>[^'"\`\\s]+)\\1`, 'gm');
/** The bundler follows these as it follows imports: workers and worklets are named so. */
const addressed = /\bnew URL\(\s*['`](?<name>\.[^'`]+)['`],\s*import\.meta\.url/g;

/** What a script or a style sheet draws into the build. */
export function importsIn(source: string): { specifier: string; line: number }[] {
  return [...source.matchAll(imported), ...source.matchAll(addressed)].map(({ groups, index }) => ({
    specifier: groups?.name ?? '',
    line: source.slice(0, index).split('\n').length,
  }));
}
