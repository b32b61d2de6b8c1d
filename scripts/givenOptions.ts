/** Options that may have their value apart: `--project unit`. All others are passed on as they stand. */
const READ_HERE = ['--project', '--maxWorkers'];

const nameOf = (arg: string) => /^--(?:no-)?([^=]+)/.exec(arg)?.[1];

/** What the user has typed for the test runner. It takes most options only once, so these replace the command's own. */
export function givenOptions(typed: string[]) {
  const args = typed.flatMap((arg, index) => {
    if (READ_HERE.includes(typed[index - 1] ?? '')) return [];
    return READ_HERE.includes(arg) ? `${arg}=${typed[index + 1]}` : arg;
  });
  const valuesOf = (name: string) =>
    args.filter((arg) => nameOf(arg) === name).map((arg) => arg.slice(arg.indexOf('=') + 1));
  return {
    projects: valuesOf('project'),
    workers: valuesOf('maxWorkers')[0],
    /** All but the projects, which each run names for itself. */
    args: args.filter((arg) => nameOf(arg) !== 'project'),
    without: (usual: string[]) => usual.filter((option) => !args.some((arg) => nameOf(arg) === nameOf(option))),
  };
}

export type GivenOptions = ReturnType<typeof givenOptions>;
