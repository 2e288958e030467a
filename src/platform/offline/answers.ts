import { isFile, isPage, isStaticFile, keepCopy, keptCopy } from './cache';

/** Lets work go on after the answer has been given. */
type Afterwards = (work: Promise<unknown>) => void;

/** Stands in the start page of every release. */
const startPageMark = '<meta name="application-name"';

/** The answer to a request of the application whose folder is `home`; null leaves the request to the browser. */
export function answerTo(request: Request, home: string, afterwards: Afterwards): Promise<Response> | null {
  if (request.method !== 'GET' || !request.url.startsWith(home)) return null;
  const path = pathWithin(home, request.url);
  // What a team server says, and what a sign-in comes back with, is private and true only now.
  if (/^(api(\/|$)|auth\.html$)/.test(path)) return null;
  if (request.mode === 'navigate') return networkFirst(request, home, afterwards);
  return isStaticFile(path) ? cacheFirst(request, afterwards) : null;
}

async function cacheFirst(request: Request, afterwards: Afterwards): Promise<Response> {
  const kept = await keptCopy(request.url);
  if (kept) return kept;
  const response = await fetch(request);
  if (isFile(response)) afterwards(keepCopy(request.url, response.clone()));
  return response;
}

async function networkFirst(request: Request, home: string, afterwards: Afterwards): Promise<Response> {
  const path = pathWithin(home, request.url);
  try {
    const response = await fetch(request);
    if (path !== '' && path !== 'index.html' && isPage(response)) afterwards(keepPage(request.url, response.clone()));
    return response;
  } catch (error) {
    // The course also opens at the address of its folder.
    const page = (await keptCopy(request.url)) ?? (await keptCopy(`${request.url}index.html`));
    if (page) return page;
    // The course may stand in a frame of the application, where the start page would open a second one.
    const startPage = path.startsWith('learn/') ? undefined : await keptCopy(home);
    if (!startPage) throw error;
    // The start page looks for its files beside its own address.
    return path.includes('/') ? Response.redirect(home) : startPage;
  }
}

/** The start page, at whatever address a host gives it, is left to `keepRelease`, which first sees to its files. */
async function keepPage(address: string, page: Response): Promise<void> {
  if (!(await page.clone().text()).includes(startPageMark)) await keepCopy(address, page);
}

function pathWithin(home: string, address: string): string {
  return address.slice(home.length).replace(/[?#].*/, '');
}
