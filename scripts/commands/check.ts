import { lintBorders } from '../borders/lintBorders';
import { runTool } from '../runTool';

export default function check(): void {
  const hasSoundTypes = runTool('tsc', []);
  const isTidy = runTool('biome', ['check', '--error-on-warnings', '.']);
  const borderFaults = lintBorders();
  for (const fault of borderFaults) console.error(fault);
  if (!hasSoundTypes || !isTidy || borderFaults.length > 0) throw new Error('The checks failed.');
}
