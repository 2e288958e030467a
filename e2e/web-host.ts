import { execFile } from 'node:child_process';
import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { throwAwayCertificate } from '../server/certificate.fixture';

export interface WebHost {
  /** The address of the start page. */
  home: string;
  /** The build that it serves; another one is a new release. */
  folder: string;
  /** It answers everything with status 503. */
  isBusy: boolean;
  stop: () => void;
}

const contentTypes = new Map([
  ['.html', 'text/html'],
  ['.js', 'text/javascript'],
  ['.css', 'text/css'],
  ['.svg', 'image/svg+xml'],
  ['.wasm', 'application/wasm'],
]);

/**
 * Serves a build over HTTPS as an awkward host would: from a sub-folder, with `Vary`, and with its start page for
 * whatever it lacks. It forbids the browser's own cache, so what opens without it has come from the worker.
 * A request for `assets/endless.js` is never answered.
 */
export async function startWebHost(folder: string): Promise<WebHost> {
  const server = createServer(throwAwayCertificate(), async (request, response) => {
    if (host.isBusy) return void response.writeHead(503, { 'Content-Type': 'text/html' }).end('Back soon');
    const read = async (path: string) => ({ path, content: await readFile(join(host.folder, path)) });
    const asked = new URL(request.url!, host.home).pathname.replace('/tools/plan/', '');
    if (asked === 'assets/endless.js') return;
    const { path, content } = await read(asked).catch(() => read('index.html'));
    response.writeHead(200, {
      'Content-Type': contentTypes.get(extname(path)) ?? 'application/octet-stream',
      'Cache-Control': 'no-store',
      Vary: '*',
    });
    response.end(content);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const host: WebHost = {
    home: `https://127.0.0.1:${(server.address() as AddressInfo).port}/tools/plan/`,
    folder,
    isBusy: false,
    stop: () => server.close().closeAllConnections(),
  };
  return host;
}

/** Builds the application into a folder, with settings of the build. */
export async function buildInto(folder: string, settings: Record<string, string>): Promise<string> {
  // The folder is the test's own, so another build at the same time does no harm.
  const options = ['--logLevel', 'error', '--outDir', folder, '--bypass-lock'];
  const command = ['node_modules/vite/bin/vite.js', 'build', ...options];
  await promisify(execFile)(process.execPath, command, { env: { ...process.env, ...settings } });
  return folder;
}
