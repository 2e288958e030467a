const cacheName = 'vantrel-app-v1';

/** The copy that is kept of an address; none also where the browser refuses its cache. */
export async function keptCopy(address: string): Promise<Response | undefined> {
  try {
    return await (await caches.open(cacheName)).match(address);
  } catch {
    return undefined;
  }
}

/** Keeps a response under an address, and tells whether it did: the cache may be full, or the line may break. */
export async function keepCopy(address: string, response: Response): Promise<boolean> {
  try {
    // Made anew: with `Vary` only a request with the same headers would find it, and a browser shows no page that
    // remembers having been redirected.
    const headers = new Headers(response.headers);
    headers.delete('Vary');
    await (await caches.open(cacheName)).put(address, new Response(response.body, { headers }));
    return true;
  } catch {
    return false;
  }
}

/** Whether a path within the application's folder is that of a script, a style, an image or the like. */
export function isStaticFile(path: string): boolean {
  return /(^|\/)assets\/|\.(png|svg|wasm|webmanifest)$/.test(path);
}

/** Whether a response is a page, and no error page. */
export function isPage(response: Response): boolean {
  return response.status === 200 && /^text\/html/i.test(response.headers.get('Content-Type') ?? '');
}

/** Whether a response is a whole file. Many hosts answer for a missing one with their start page and status 200. */
export function isFile(response: Response): boolean {
  return response.status === 200 && !isPage(response);
}
