import { lintBorders } from '../borders/lintBorders';
import { lintEvents } from '../events/lintEvents';
import { runTool } from '../runTool';
import { lintStyles } from '../styles/lintStyles';

export default async function check(): Promise<void> {
  // Started before the lints, which block this process, so that both tools run meanwhile. Their
  // result is awaited last, after the lints' faults are printed.
  const tools = Promise.all([runTool('tsc', []), runTool('biome', ['check', '--error-on-warnings', '.'])]);
  const faults = [...lintBorders(), ...lintStyles(), ...lintEvents()];
  for (const fault of faults) console.error(fault);
  if ((await tools).includes(false) || faults.length > 0) throw new Error('The checks failed.');
}
