import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { build, type Plugin, type Rolldown } from 'vite';
import { isStaticFile } from '../src/platform/offline/cache.ts';
import type { Release } from '../src/platform/offline/release.ts';

/** Not worth fetching ahead, by the path of their source. */
const seldomUsed = [
  // Every font comes in a file for each script. Without a network, the system's font stands in for one never seen.
  /(?<!-latin-wght-normal)\.woff2$/,
  // The 3D library names a second Draco decoder, of a megabyte, beside the one for glTF that is used.
  /\/libs\/draco\/draco_/,
];

/** Puts the service worker beside the start page, with the list of the build's files written into it. */
export function offlineWorker(): Plugin {
  return {
    name: 'offline-worker',
    // The benchmarks are built for Node.js, without a start page.
    apply: (_, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
    generateBundle: {
      // Only then is the start page there.
      order: 'post',
      async handler(_, bundle) {
        const { root, publicDir } = this.environment.config;
        const release = releaseOf(bundle, readdirSync(publicDir));
        if (release.start.length === 0) this.error('The start page names no file of the build.');
        this.emitFile({ type: 'asset', fileName: 'offline-worker.js', source: await workerScript(root, release) });
      },
    },
  };
}

function releaseOf(bundle: Rolldown.OutputBundle, publicFiles: string[]): Release {
  const startPage = String((bundle['index.html'] as Rolldown.OutputAsset).source);
  const pages = Object.keys(bundle).filter((path) => path.endsWith('.html') && !/^(index|auth)\.html$/.test(path));
  const release: Release = { start: [], ahead: publicFiles.filter(isStaticFile), seldom: [], pages };
  const files = Object.values(bundle).filter(({ fileName }) => isStaticFile(fileName));
  // The small ones first, so that a short visit leaves as many as it can.
  for (const file of files.sort((a, b) => sizeOf(a) - sizeOf(b))) {
    const sources = file.type === 'asset' ? file.originalFileNames : [];
    if (startPage.includes(file.fileName)) release.start.push(file.fileName);
    else if (sources.some((path) => seldomUsed.some((kind) => kind.test(path)))) release.seldom.push(file.fileName);
    else release.ahead.push(file.fileName);
  }
  return release;
}

function sizeOf(file: Rolldown.OutputAsset | Rolldown.OutputChunk): number {
  return (file.type === 'asset' ? file.source : file.code).length;
}

/** One classic script without imports, which every browser can run as a service worker. */
async function workerScript(root: string, release: Release): Promise<string> {
  const entry = join(root, 'src/platform/offline/offline.worker.ts');
  const [{ output }] = (await build({
    configFile: false,
    define: { RELEASE: JSON.stringify(release) },
    logLevel: 'warn',
    build: { lib: { entry, name: 'offline', formats: ['iife'] }, write: false },
  })) as Rolldown.RolldownOutput[];
  return output[0].code;
}
