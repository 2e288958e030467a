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
  const candidates = [process.env.CHROMIUM, ...onPath(names), ...usualPlaces];
  return candidates.find((path) => path && existsSync(path)) ?? null;
}

/** Debian's package of a Chromium that has no windows, not even unseen ones, which spares a fifth of the time. */
const headlessShell = 'chromium-headless-shell';
const findHeadlessShell = () => onPath([headlessShell]).find((path) => existsSync(path)) ?? null;

function onPath(programs) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const endings = process.platform === 'win32' ? ['.exe'] : [''];
  return folders.flatMap((folder) => programs.flatMap((name) => endings.map((end) => join(folder, name + end))));
}

/**
 * What Chromium does besides showing a page costs more than most tests: it draws the pop-up of its address bar as a web
 * page for each new context, and keeps a process ready for the next page. It heeds only the last switch of this name, so
 * what Playwright turns off stands here too.
 */
const disabledFeatures = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'SpareRendererForSitePerProcess',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsUpgrades',
  'HttpsFirstBalancedModeAutoEnable',
  'LensOverlay',
  'MediaRouter',
  'PaintHolding',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'TcpPortRandomizationWin',
  'OptimizationHints',
  'NetworkTimeServiceQuerying',
  'AimEnabled',
  'PreconnectToSearch',
  'msForceBrowserSignIn',
  'msEdgeUpdateLaunchServicesPreferredVersion',
];

/** What Playwright needs to start that browser, with more switches if wanted; without one it takes its own. */
export function browserOptions(...switches) {
  const executablePath = findChromium();
  const args = [`--disable-features=${disabledFeatures}`, ...switches];
  return executablePath ? { executablePath, args } : { channel: 'chromium', args };
}

/** The same for the quickest browser here, where no window is looked at. */
export function quickBrowserOptions(...switches) {
  const executablePath = process.env.CHROMIUM ? null : findHeadlessShell();
  return { ...browserOptions(...switches), ...(executablePath && { executablePath }) };
}

/** Makes sure that there is a Chromium; throws one sentence that says how to get one. */
export function installChromium() {
  if (findChromium() || ownChromium()) return;
  console.log('No Chromium found; installing one…');
  if (isDebianRoot) {
    attempt('apt-get', 'update');
    attempt('apt-get', 'install', '-y', 'chromium');
  }
  if (!findChromium()) attempt('npx', 'playwright', 'install', 'chromium');
  if (findChromium() || ownChromium()) return;
  throw new Error(
    'There is no Chromium: install it, or set CHROMIUM to the path of a Chromium, Chrome or Edge program.',
  );
}

/** Installs the quickest browser where that is one command. Tests pass without it. */
export function installQuickBrowser() {
  if (isDebianRoot && !process.env.CHROMIUM && !findHeadlessShell()) attempt('apt-get', 'install', '-y', headlessShell);
}

const isDebianRoot = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');

function attempt(command, ...args) {
  try {
    execFileSync(command, args, { stdio: 'ignore', shell: process.platform === 'win32', timeout: 600_000 });
  } catch {
    // Another way may work.
  }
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
