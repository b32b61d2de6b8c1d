// Plain JavaScript on purpose: this runs on a fresh clone, before any package is installed.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const [command, ...args] = process.argv.slice(2);

try {
  requireNode();
  installPackages();
  const { register } = await import('tsx/esm/api');
  register();
  const { default: run } = await import(`./commands/${command}.ts`);
  await run(args);
} catch (error) {
  console.error(process.env.NERLO_DEBUG ? error : error.message);
  process.exit(1);
}

function requireNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Nerlo-Cordo needs Node.js 20.19 or later; this is ${process.versions.node}.`);
  }
}

function installPackages() {
  const stamp = 'node_modules/.installed-lock';
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  console.error('Installing packages...');
  const verb = existsSync('node_modules') ? 'install --no-save' : 'ci';
  const { status } = spawnSync(`npm ${verb} --include=dev --loglevel=error`, { shell: true, stdio: ['ignore', 2, 2] });
  if (status !== 0) throw new Error('The packages could not be installed; npm says why above.');
  writeFileSync(stamp, wanted);
}
