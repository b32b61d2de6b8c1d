import { lintBorders } from '../borders/lintBorders';
import { lintEvents } from '../events/lintEvents';
import { runTool } from '../runTool';
import { lintStyles } from '../styles/lintStyles';

export default function check(): void {
  const hasSoundTypes = runTool('tsc', []);
  const isTidy = runTool('biome', ['check', '--error-on-warnings', '.']);
  const faults = [...lintBorders(), ...lintStyles(), ...lintEvents()];
  for (const fault of faults) console.error(fault);
  if (!hasSoundTypes || !isTidy || faults.length > 0) throw new Error('The checks failed.');
}
