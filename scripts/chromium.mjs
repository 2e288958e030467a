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

/**
 * Chromium draws the pop-up of its address bar as a web page of its own for each new context, which nobody sees here and
 * which costs more than most pages under test. It heeds only the last switch of this name, so what Playwright turns off
 * stands here too.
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
  return executablePath ? { executablePath, args } : { args };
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
