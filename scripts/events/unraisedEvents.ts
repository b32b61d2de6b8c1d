interface SourceFile {
  path: string;
  text: string;
}

/** Agreed names: what obeys them stays, though nobody in the product of today raises them. */
const AGREED: ReadonlySet<string> = new Set([
  'CLEAR_DIALOG',
  'SCROLL_BOTTOM',
  'APP_FRONTEND_UPDATE_AVAILABLE',
  'APP_SIGNING_IN_BY_NERLO_OMBRA',
]);

/** Beside whoever raises the events, in whichever file that is. */
const DECLARATION = /^declare module '[^']*\/bus' \{$.*?^\}$/gms;
const DECLARED = /^ {4}\[(?:APP_EVENTS|MVC_GLOBAL_EVENT)\.(\w+)\]: (?!\()/gm;
const NAMED = /\b(?:APP_EVENTS|MVC_GLOBAL_EVENT)\.(\w+)/g;

/** What stands before a name that is only listened to, asked for, or part of a type. */
const HEARS = new RegExp(
  [
    /\$\{/, // several names at once
    /\btypeof /,
    /\bevents: /,
    /\.(?:on|once|off|reply|stopReplying|request)(?:<[^()]*>)?\(\s*/,
    /\b(?:listenTo|listenToOnce|stopListening)\(\s*[^,]+,\s*/,
  ]
    .map(({ source }) => `(?:${source})$`)
    .join('|'),
);
const LONGEST_CALL = 200;

function isHeardAt(text: string, start: number, end: number): boolean {
  const isKeyOfHandlers = text[start - 1] === '[' && /^\](?:: |\()/.test(text.slice(end, end + 3));
  return isKeyOfHandlers || HEARS.test(text.slice(Math.max(0, start - LONGEST_CALL), start));
}

/** Names the declared events of which the whole product only hears. Wherever a name may be raised, it counts as raised. */
export function unraisedEvents(files: readonly SourceFile[]): string[] {
  const raised = new Set(AGREED);
  for (const text of files.map((file) => file.text.replace(DECLARATION, ''))) {
    for (const { 0: found, 1: name = '', index } of text.matchAll(NAMED)) {
      if (!isHeardAt(text, index, index + found.length)) raised.add(name);
    }
  }
  return files.flatMap(({ path, text }) =>
    [...text.matchAll(DECLARATION)].flatMap(({ 0: declaration, index: start }) =>
      [...declaration.matchAll(DECLARED)].flatMap(({ 1: name = '', index }) => {
        const line = text.slice(0, start + index).split('\n').length;
        return raised.has(name)
          ? []
          : [`${path}:${line} declares ${name}, which nobody raises. Drop it and what hears it.`];
      }),
    ),
  );
}
