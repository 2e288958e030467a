import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import { compareText, escapeHtml } from '../src/basics/texts.ts';

interface Licence {
  /** The package and its version. */
  title: string;
  /** What has to be told besides: changes, and what the package brings along of others. */
  notes: string;
  terms: string;
}

/** Holds NAME.txt for a package that comes without its licence, and NAME.notes.txt. */
const ownTexts = fileURLToPath(new URL('licence-texts', import.meta.url));

/**
 * Writes the page with the licences of all packages that have a part in the build, and fails if one has none.
 * A worker is a build of its own: this very plugin must stand there too.
 */
export function licencePage(): Plugin {
  const folders = new Set<string>();
  return {
    name: 'licence-page',
    // The benchmarks are given to nobody.
    apply: (_, { command, isSsrBuild }) => command === 'build' && !isSsrBuild,
    generateBundle(_, bundle) {
      const { root, isWorker } = this.environment.config;
      for (const file of Object.values(bundle)) {
        const sources = file.type === 'chunk' ? file.moduleIds : file.originalFileNames;
        for (const source of sources) {
          const folder = packageFolder(resolve(root, source).replaceAll('\\', '/'));
          if (folder) folders.add(folder);
        }
      }
      // Workers are built first.
      if (isWorker) return;
      const licences = [...folders].map(readLicence).sort((a, b) => compareText(a.title, b.title));
      const lacking = licences.find(({ terms }) => !terms);
      if (lacking) this.error(`${lacking.title} comes without its licence. Write the text into ${ownTexts}.`);
      this.emitFile({ type: 'asset', fileName: 'licences.html', source: pageOf(licences) });
    },
  };
}

/** Where the package lies that a file belongs to, if it is of any. */
function packageFolder(file: string): string | undefined {
  // What the 3D library has from others counts as packages of their own: its licence is not theirs.
  const path = file.replace(/\/three\/examples\/jsm\/libs\/(\w+)[^/]*/, '/$1');
  return /^[^\0]*\/node_modules\/(@[^/]+\/)?[^/?]+/.exec(path)?.[0];
}

function readLicence(folder: string): Licence {
  const name = folder.split('/node_modules/').at(-1)!;
  const files = existsSync(folder) ? readdirSync(folder) : [];
  const terms = files.filter((file) => /^(licen[cs]e|copying|notice)/i.test(file)).map((file) => join(folder, file));
  const { version = '' } = JSON.parse(readText(join(folder, 'package.json')) || '{}');
  return {
    title: `${name} ${version}`.trim(),
    notes: readText(join(ownTexts, `${name}.notes.txt`)),
    terms: [...terms, join(ownTexts, `${name}.txt`)].map(readText).join('\n\n').trim(),
  };
}

function readText(file: string): string {
  return existsSync(file) ? readFileSync(file, 'utf8').trim() : '';
}

function pageOf(licences: Licence[]): string {
  const entries = licences.map(({ title }, place) => `<li><a href="#${place}">${escapeHtml(title)}</a></li>`);
  const sections = licences.map(({ title, notes, terms }, place) => {
    const texts = [notes, terms].filter(Boolean).map((text) => `<pre>${escapeHtml(text)}</pre>`);
    return `<h2 id="${place}">${escapeHtml(title)}</h2>\n${texts.join('\n')}`;
  });
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <meta name="color-scheme" content="light dark" />
    <title>Licences – Vantrel 4D</title>
    <link rel="icon" href="./favicon.svg" type="image/svg+xml" />
    <style>
      body { max-width: 46rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; }
      ul { columns: 20rem; }
      pre { font-size: 0.8rem; white-space: pre-wrap; overflow-wrap: anywhere; }
    </style>
  </head>
  <body>
    <h1>Licences</h1>
    <p>Vantrel 4D contains these libraries and fonts. Their authors allow that under the terms below.</p>
    <ul>
      ${entries.join('\n      ')}
    </ul>
${sections.join('\n')}
  </body>
</html>
`;
}
