import { isFile, isPage, keepCopy, keptCopy } from './cache';

/** The files of one build, by their paths within the application's folder. */
export interface Release {
  /** The scripts and styles that the start page names. */
  start: string[];
  /** What is loaded on demand, and the images. */
  ahead: string[];
  /** Kept only once a page has used them. */
  seldom: string[];
  /** The pages beside the start page that work by themselves. */
  pages: string[];
}

/** "absent": the host says that it has no such file. "failed": it may come another time. */
type Outcome = 'kept' | 'absent' | 'failed';

/** A file that hangs must not hold up the others for ever. */
const patienceMs = 120_000;

/**
 * Fetches what the cache lacks of a release, one file after the other, and never fails. The start page of the release
 * before stays until the new one's files are there, so what opens without a network is one release throughout.
 */
export async function keepRelease(release: Release, home: string, usedAddresses: unknown[]): Promise<void> {
  const page = await startPageOf(release, home);
  if (!page) return;
  const used = release.seldom.filter((path) => usedAddresses.includes(home + path));
  const canStart = (await keepFiles(release.start, home)).every((outcome) => outcome === 'kept');
  // A first visit may be short, and some of the application is better than none.
  if (canStart && !(await keptCopy(home))) await keepCopy(home, page.clone());
  const outcomes = await keepFiles([...used, ...release.ahead], home);
  // A file that the host lacks is missing with a network too; waiting for it would keep an old release for good.
  if (!canStart || outcomes.includes('failed')) return;
  await keepCopy(home, page);
  for (const path of release.pages) await keepPage(home + path);
}

/** The host's start page; null when it cannot be had, or is that of another release, whose own worker will keep it. */
async function startPageOf({ start }: Release, home: string): Promise<Response | null> {
  try {
    const response = await fetchAside(home, 'no-cache');
    if (!isPage(response)) return null;
    const bytes = await response.blob();
    const text = await bytes.text();
    return start.every((path) => text.includes(path)) ? new Response(bytes, { headers: response.headers }) : null;
  } catch {
    return null;
  }
}

async function keepFiles(paths: string[], home: string): Promise<Outcome[]> {
  const outcomes: Outcome[] = [];
  for (const path of paths) outcomes.push(await keepFile(home + path, path.startsWith('assets/')));
  return outcomes;
}

/** Under a hashed name a file never changes. The others, such as logos, may: the host is asked each time. */
async function keepFile(address: string, isHashed: boolean): Promise<Outcome> {
  if (isHashed && (await keptCopy(address))) return 'kept';
  try {
    const response = await fetchAside(address, isHashed ? 'default' : 'no-cache');
    if (isFile(response)) return (await keepCopy(address, response)) ? 'kept' : 'failed';
    return response.status === 404 || isPage(response) ? 'absent' : 'failed';
  } catch {
    return 'failed';
  }
}

async function keepPage(address: string): Promise<void> {
  try {
    const response = await fetchAside(address, 'no-cache');
    if (isPage(response)) await keepCopy(address, response);
  } catch {
    // It is kept at the next visit.
  }
}

function fetchAside(address: string, cache: RequestCache): Promise<Response> {
  return fetch(address, { cache, priority: 'low', signal: AbortSignal.timeout(patienceMs) });
}
