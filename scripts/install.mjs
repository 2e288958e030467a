import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';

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
  console.log('Installing what Vantrel 4D needs from the internet. This takes some minutes, but only the first time…');
  try {
    run('npm', 'ci', '--include=dev', '--no-audit', '--no-fund', '--no-update-notifier');
  } catch {
    throw new Error('The packages could not be installed: this computer must be able to reach registry.npmjs.org.');
  }
}

/** Builds the application into the folder `dist`. */
export function buildApplication() {
  console.log('Building the application. This takes less than a minute…');
  run('npx', 'vite', 'build', '--logLevel', 'warn');
}

/** Runs the steps of a script and ends the process with 1 and one sentence when one fails. */
export async function finish(steps) {
  try {
    refuseOldNode();
    await steps();
  } catch (error) {
    console.error(`\n${error.message.split('\n')[0]}`);
    process.exit(1);
  }
}

function refuseOldNode() {
  const { engines } = JSON.parse(readFileSync(new URL('package.json', root), 'utf8'));
  const least = engines.node.replace('>=', '');
  const present = process.versions.node;
  if (present.localeCompare(least, 'en', { numeric: true }) >= 0) return;
  throw new Error(
    `This is Node.js ${present}, and Vantrel 4D needs ${least} or newer: install it from https://nodejs.org.`,
  );
}
