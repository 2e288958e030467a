import { execFileSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';

export const root = new URL('..', import.meta.url);

/** Runs a command in the project folder with its output shown; throws when it fails. */
export function run(command, ...args) {
  execFileSync(command, args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' });
}

/** Installs the packages unless those of the present lock file are there. */
export function installPackages() {
  const installed = new URL('node_modules/.package-lock.json', root);
  const wanted = new URL('package-lock.json', root);
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(wanted).mtimeMs) return;
  console.log('Installing packages…');
  run('npm', 'ci', '--include=dev', '--no-audit', '--no-fund');
}

/** Runs the steps of a script and ends the process with 1 and one sentence when one fails. */
export function finish(steps) {
  try {
    steps();
  } catch (error) {
    console.error(`\n${error.message.split('\n')[0]}`);
    process.exit(1);
  }
}
