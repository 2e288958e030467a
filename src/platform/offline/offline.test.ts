/*
 * Runs `answerTo` and `keepRelease` against a made-up host and a cache in memory, which are set up
 * anew before each test in place of `fetch` and `caches`. A test changes `host` and `isFull`
 * between its steps, while `ask` and `offline` send one request through `answerTo` and give back
 * the text. What an earlier step has put into `cache` is all that `offline` can find, so the order
 * of the steps matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { answerTo } from './answers';
import { keepRelease, type Release } from './release';

const home = 'https://site.test/plan/';
const page = (text: string, status = 200) => new Response(text, { status, headers: { 'Content-Type': 'text/html' } });
/**
 * Carries both things the code looks for: the mark that stops `keepPage` from keeping it, and the
 * script path by which `keepRelease` tells whose release it is.
 */
const startPage = (version: number) => `<meta name="application-name"><script src="./assets/start-${version}.js">`;
const release = (version: number): Release => ({
  start: [`assets/start-${version}.js`],
  ahead: [`assets/view-${version}.js`, 'logo.png', `assets/reader-${version}.wasm`],
  seldom: ['assets/greek.woff2', 'assets/cyrillic.woff2'],
  pages: ['learn/index.html'],
});
const broken = () => {
  throw new TypeError('Failed to fetch');
};

let host: { version: number; isUp: boolean; odd: Record<string, () => Response> };
let cache: Map<string, Response>;
let isFull: boolean;

beforeEach(() => {
  host = { version: 1, isUp: true, odd: {} };
  cache = new Map();
  isFull = false;
  // `answerTo` passes a request on, `keepRelease` a bare address. A path without a dot gets the
  // start page, as from a host that answers so for unknown addresses.
  vi.stubGlobal('fetch', async (request: Request | string) => {
    const path = (typeof request === 'string' ? request : request.url).slice(home.length);
    if (!host.isUp) broken();
    if (host.odd[path]) return host.odd[path]();
    return path.includes('.') ? new Response(`${path} of ${host.version}`) : page(startPage(host.version));
  });
  // A body can be read only once, so each match hands out a clone and the kept response stays
  // readable.
  const match = async (address: string) => cache.get(address)?.clone();
  const put = async (address: string, response: Response) => {
    if (isFull) throw new DOMException('Full', 'QuotaExceededError');
    cache.set(address, response);
  };
  vi.stubGlobal('caches', { open: async () => ({ match, put }) });
});
afterEach(() => vi.unstubAllGlobals());

/** The text that a page gets for a request; null when it is left to the browser. */
async function ask(path: string, mode = 'cors', method = 'GET'): Promise<string | null> {
  // Waited for before the text is returned, so that the next step finds the cache written.
  const later: Promise<unknown>[] = [];
  // A plain object, because the constructor of `Request` refuses the mode "navigate".
  const request = { url: new URL(path, home).href, mode, method } as Request;
  const response = await answerTo(request, home, (work) => later.push(work));
  await Promise.all(later);
  return response?.text() ?? null;
}

async function offline(path: string, mode?: string): Promise<string | null> {
  host.isUp = false;
  const text = await ask(path, mode).catch(() => 'fails');
  host.isUp = true;
  return text;
}

test.each([
  ['api/projects', 'navigate', 'GET'],
  ['api/projects/assets/a.png', 'cors', 'GET'],
  ['auth.html?code=secret', 'navigate', 'GET'],
  ['https://drive.test/plan/assets/a.js', 'cors', 'GET'],
  ['settings.json', 'cors', 'GET'],
  ['assets/a.js', 'cors', 'PUT'],
])('%s (%s, %s) is left to the browser', async (path, mode, method) => {
  expect(await ask(path, mode, method)).toBeNull();
});

test.each([
  ['assets/a.js', 'cors', 200, false],
  ['assets/a.js', 'cors', 404, false],
  ['notes.html', 'navigate', 503, false],
  ['notes.html', 'navigate', 200, true],
  ['', 'navigate', 200, false],
])('a page for "%s" (%s) with status %i is handed on; kept: %s', async (path, mode, status, isKept) => {
  host.odd[path] = () => page('Some words', status);
  expect(await ask(path, mode)).toBe('Some words');
  expect(await offline(path, mode)).toBe(isKept ? 'Some words' : 'fails');
});

test('a file is kept at its first use, and arrives as well when the cache is full or refused', async () => {
  await ask('assets/a.js');
  expect(await offline('assets/a.js')).toBe('assets/a.js of 1');
  isFull = true;
  expect(await ask('assets/b.js')).toBe('assets/b.js of 1');
  expect(await ask('', 'navigate')).toBe(startPage(1));
  vi.stubGlobal('caches', { open: () => Promise.reject(new Error('Refused')) });
  expect(await ask('assets/c.js')).toBe('assets/c.js of 1');
});

test('a first visit keeps all that it can, and of the seldom files those that the page has used', async () => {
  // This one failure ends `keepRelease` before the course is fetched, yet the start page is there:
  // with its script kept and no older start page, it is stored early.
  host.odd['assets/view-1.js'] = broken;
  await keepRelease(release(1), home, [`${home}assets/greek.woff2`, `${home}api/projects`]);
  const kept = ['', 'assets/greek.woff2', 'assets/reader-1.wasm', 'assets/start-1.js', 'logo.png'];
  expect([...cache.keys()].sort()).toEqual(kept.map((path) => home + path));
});

test('the course opens without a network by either of its addresses, and the start page never in its place', async () => {
  host.odd['learn/index.html'] = () => page('The course');
  await keepRelease(release(1), home, []);
  // Nothing is kept under `learn/` itself; it is found by adding `index.html`.
  for (const address of ['learn/', 'learn/index.html']) expect(await offline(address, 'navigate')).toBe('The course');
  expect(await offline('learn/lost.html', 'navigate')).toBe('fails');
});

// Only "absent" among the files loaded ahead lets the new release take over: the 404 does, the 503
// counts as "failed". A start file must be kept, so a page in its place holds release 1.
test.each([
  ['assets/view-2.js', 'breaks off', 1, broken],
  ['assets/view-2.js', 'meets a busy host', 1, () => page('Busy', 503)],
  ['assets/start-2.js', 'is answered with the start page', 1, () => page(startPage(2))],
  ['assets/reader-2.wasm', 'is never served', 2, () => page('Not found', 404)],
])('when %s of a new release %s, release %i opens without a network', async (path, _, opened, answer) => {
  await keepRelease(release(1), home, []);
  host.version = 2;
  // The old worker is still at work when the new page arrives.
  for (const address of ['', 'elsewhere']) expect(await ask(address, 'navigate')).toBe(startPage(2));
  // Does nothing, as the host's start page now names `start-2.js` and not `start-1.js`.
  await keepRelease(release(1), home, []);
  host.odd[path] = answer;
  await keepRelease(release(2), home, []);
  for (const address of ['', 'elsewhere']) expect(await offline(address, 'navigate')).toBe(startPage(opened));

  host.odd = {};
  await keepRelease(release(2), home, []);
  expect(await offline('', 'navigate')).toBe(startPage(2));
  // The logo has no hashed name, so it is fetched again and replaces the copy of release 1.
  for (const file of [path, 'logo.png']) expect(await offline(file)).toBe(`${file} of 2`);
});
