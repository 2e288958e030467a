/*
 * Builds a small site in a temporary folder to check the licence plugin from end to end. The page
 * imports one package and its worker another, so the terms of both must meet on one page. Then the
 * licence of the worker's package is deleted, and the same build must fail.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { build, type Rolldown } from 'vite';
import { expect, onTestFinished, test } from 'vitest';
import { licencePage } from './licence-page';

test('the page has the terms of what a worker imports too, and no build is made without them', async () => {
  const root = await mkdtemp(join(tmpdir(), 'vantrel-licences-'));
  onTestFinished(() => rm(root, { recursive: true }));
  const write = async (path: string, text: string) => {
    await mkdir(dirname(join(root, path)), { recursive: true });
    await writeFile(join(root, path), text);
  };
  // The scoped name puts its package two folders deep, and the angle brackets in the terms show
  // that the page escapes them.
  for (const name of ['for-page', '@of/worker']) {
    await write(`node_modules/${name}/package.json`, `{"name":"${name}","version":"1.2.3","main":"index.js"}`);
    await write(`node_modules/${name}/index.js`, `console.log('${name}')`);
    await write(`node_modules/${name}/LICENSE`, `Terms <of> ${name}`);
  }
  await write('index.html', '<script type="module" src="./main.js"></script>');
  await write('main.js', "import 'for-page'; new Worker(new URL('./worker.js', import.meta.url), { type: 'module' })");
  await write('worker.js', "import '@of/worker'");
  const pageOfBuild = async () => {
    // Each build gets a fresh plugin, since it gathers folders as it goes, but page and worker
    // share one instance, so that what the worker's build found reaches the page.
    const licences = licencePage();
    const plugins = { plugins: [licences], worker: { plugins: () => [licences] } };
    const built = await build({ root, configFile: false, logLevel: 'silent', build: { write: false }, ...plugins });
    const page = (built as Rolldown.RolldownOutput).output.find(({ fileName }) => fileName === 'licences.html');
    return (page as Rolldown.OutputAsset).source;
  };

  const page = await pageOfBuild();
  for (const text of ['@of/worker 1.2.3', 'Terms &lt;of&gt; @of/worker', 'Terms &lt;of&gt; for-page'])
    expect(page).toContain(text);
  await rm(join(root, 'node_modules/@of/worker/LICENSE'));
  await expect(pageOfBuild()).rejects.toThrow('@of/worker 1.2.3 comes without its licence');
});
