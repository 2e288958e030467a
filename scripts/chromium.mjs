import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
  'chrome',
  'msedge',
];
const usualPlaces = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/** The path of a Chromium on this machine, or null: the setting CHROMIUM, the search path, then the usual places. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const endings = process.platform === 'win32' ? ['.exe'] : [''];
  const onPath = folders.flatMap((folder) => names.flatMap((name) => endings.map((end) => join(folder, name + end))));
  const candidates = [process.env.CHROMIUM, ...onPath, ...usualPlaces];
  return candidates.find((path) => path && existsSync(path)) ?? null;
}

/** What Playwright needs to start that browser; without one it takes its own. */
export function browserOptions() {
  const executablePath = findChromium();
  return executablePath ? { executablePath } : {};
}

/** Makes sure that there is a Chromium; throws one sentence that says how to get one. */
export function installChromium() {
  if (findChromium() || ownChromium()) return;
  console.log('No Chromium found; installing one…');
  const isDebianRoot = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  const attempts = [
    ...(isDebianRoot
      ? [
          ['apt-get', 'update'],
          ['apt-get', 'install', '-y', 'chromium'],
        ]
      : []),
    ['npx', 'playwright', 'install', 'chromium'],
  ];
  for (const [command, ...args] of attempts) {
    try {
      execFileSync(command, args, { stdio: 'ignore', shell: process.platform === 'win32', timeout: 600_000 });
    } catch {
      // The next way may work.
    }
    if (findChromium() || ownChromium()) return;
  }
  throw new Error(
    'There is no Chromium: install it, or set CHROMIUM to the path of a Chromium, Chrome or Edge program.',
  );
}

/** Whether Playwright has downloaded a browser of its own. */
function ownChromium() {
  const print = "import('playwright-core').then(({ chromium }) => console.log(chromium.executablePath()))";
  try {
    return existsSync(execFileSync(process.execPath, ['-e', print], { encoding: 'utf8' }).trim());
  } catch {
    return false;
  }
}
