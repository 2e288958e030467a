import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { expect, test } from 'vitest';

/**
 * The folders from below: one imports only from the lines above its own here, so those of one line know nothing of each
 * other. Files that lie beside these folders are below them all.
 */
const floors: Readonly<Record<string, readonly string[]>> = {
  src: [
    'basics',
    'core platform ui',
    'interchange',
    'storage',
    'state',
    'commands',
    'panes',
    'dashboards enterprise fourd training',
    'msp p6',
    'shell',
  ],
  'src/core': [
    'calendar',
    'schedule',
    'merged-projects',
    'cost',
    'checks company engine model',
    'edits',
    'fields reports',
    'layouts',
    'tasks',
  ],
  'src/core/reports': ['lists', 'progress', 'dashboard metrics', 'analysis setup', 'widgets'],
};

/** All that some folders import from outside themselves, tests included, whatever their floor would allow. */
const only: Readonly<Record<string, string>> = {
  src: 'docs auth.html',
  learn: 'src/basics src/platform src/ui',
  server: 'src/basics src/core src/interchange scripts/chromium.mjs',
  'stand-ins': 'src/basics src/core src/platform src/interchange src/storage src/state',
  'src/core/calendar': 'src/basics',
  'src/core/schedule': 'src/basics src/core/calendar',
  'src/fourd/viewer': 'src/basics src/core src/interchange',
  'src/dashboards/report-page': 'src/basics src/core src/ui src/storage src/state/report-link src/dashboards/canvas',
};

/** What tests import there as well. */
const inTests: Readonly<Record<string, string>> = { src: 'stand-ins', server: 'src/storage scripts' };

const withoutReact = 'server stand-ins src/basics src/core src/platform src/interchange src/storage src/fourd/viewer';

test.each(Object.entries(floors))('each folder in %s has its floor', (parent, lines) => {
  const folders = modulesIn(parent).map((file) => file.slice(parent.length + 1).split('/'));
  const names = new Set(folders.flatMap(([name, ...rest]) => (rest.length > 0 ? name : [])));
  expect([...names].sort()).toEqual(lines.join(' ').split(' ').sort());
});

test('a folder imports only from the floors below it', () => {
  const broken = ['src', 'learn', 'server', 'stand-ins'].flatMap((root) =>
    modulesIn(root)
      .flatMap((file) => importsOf(file).map((target) => [`${file} imports ${target}`, brokenRule(file, target)]))
      .flatMap(([what, rule]) => (rule ? `${what}, but ${rule}` : [])),
  );
  expect(broken).toEqual([]);
});

function modulesIn(folder: string): string[] {
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => /\.tsx?$/.test(name));
  return names.map((name) => join(folder, name.replaceAll('\\', '/')));
}

/** What a module imports of our own and of React, types and workers too, each as its path from the top. */
function importsOf(file: string): string[] {
  const found = readFileSync(file, 'utf8').matchAll(
    /\b(?:from|import\(?|new URL\()\s*'(\.[^']+|(?:lucide-)?react\b[^']*)'/g,
  );
  return Array.from(found, ([, name]) => (name.startsWith('.') ? join(dirname(file), name) : name));
}

function brokenRule(file: string, target: string): string | null {
  if (/^(lucide-)?react\b/.test(target)) {
    return isWithin(file, withoutReact) ? 'what lies there draws nothing' : null;
  }
  const isTest = file.includes('.test.');
  for (const [folder, others] of Object.entries(only)) {
    const allowed = [folder, others, isTest ? inTests[folder] : ''].join(' ');
    if (isWithin(file, folder) && !isWithin(target, allowed)) return `${folder} imports only from ${others}`;
  }
  for (const [parent, lines] of Object.entries(floors)) {
    // A test may show how the folders of a room work together.
    if (!isWithin(file, parent) || !isWithin(target, parent) || (isTest && parent !== 'src')) continue;
    const [own, other] = [file, target].map((path) => path.slice(parent.length + 1).split('/')[0]);
    const [floor, otherFloor] = [own, other].map((name) => lines.findIndex((line) => line.split(' ').includes(name)));
    if (own !== other && otherFloor >= Math.max(floor, 0)) return `in ${parent}, ${own} is not above ${other}`;
  }
  return null;
}

function isWithin(path: string, folders: string): boolean {
  return folders.split(' ').some((folder) => `${path}/`.startsWith(`${folder}/`));
}
