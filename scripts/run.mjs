// This file and `setup/` are plain JavaScript on purpose: they run on a fresh clone, before any package is installed.
import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { endWithNpm } from './setup/endWithNpm.mjs';
import { installPackages, isForWantOfPackages } from './setup/installPackages.mjs';
import { prepareMachine } from './setup/prepareMachine.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const [command = '', ...args] = process.argv.slice(2);

endWithNpm();
try {
  await prepareMachine(command, args);
  await installPackages();
  await runCommand().catch(startAgainRepaired);
} catch (error) {
  console.error(process.env.NERLO_DEBUG ? error : /** @type {Error} */ (error).message);
  process.exit(1);
}

async function runCommand() {
  const { register } = await import('tsx/esm/api');
  register();
  const { default: run } = await import(`./commands/${command}.ts`);
  await run(args);
}

/** In a new process, because this one remembers which files it did not find. */
async function startAgainRepaired(/** @type {unknown} */ error) {
  if (process.env.NERLO_REPAIRED || !isForWantOfPackages(error)) throw error;
  await installPackages({ isDamaged: true });
  const again = spawn(process.execPath, process.argv.slice(1), {
    stdio: 'inherit',
    env: { ...process.env, NERLO_REPAIRED: '1' },
  });
  for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP'])) {
    process.on(signal, () => again.kill(signal));
  }
  process.exitCode = await new Promise((resolve) => again.on('close', (code) => resolve(code ?? 1)));
}
