/*
 * Loads small generated models and judges the result by the status line and by the colour drawn in
 * the 3D view. The first test also records requests, to show that addresses inside a model are not
 * followed. The others deal with a decoder that fails once, and with files handed over by a
 * desktop host, which is imitated by a script in the page.
 */
import { expect, type Page, test } from '@playwright/test';
import {
  dracoCube,
  fbxCube,
  glbFile,
  gltfFile,
  objCube,
  redPicture,
  texturedCube,
} from '../src/interchange/models/meshes/mesh-files.fixture';
import { chooseFile, fromFileMenu } from './files';
import { failOnPageErrors, press, status } from './screen';

test.beforeEach(failOnPageErrors);

const importModel = (page: Page, name: string, content: string | Buffer) =>
  chooseFile(page, { name, content }, fromFileMenu(page, 'Import 3D model…'));

const cube = { nodes: [{ mesh: 0, scale: [10, 10, 10] }] };
const fbxWith = (texture: { address: string; base64?: string }) =>
  fbxCube({ size: 1000, centimetresPerUnit: 1, texture });

/** The colour in the middle of the 3D view. */
async function middleColor(page: Page): Promise<string> {
  const [red, green, blue] = await page.locator('.viewport canvas').evaluate((canvas: HTMLCanvasElement) => {
    const pixel = new OffscreenCanvas(1, 1).getContext('2d')!;
    // Shifting the whole picture leaves one pixel on the tiny canvas. For a view of 800 by 600 the
    // offsets are -385 and -315, so the pixel at 385, 315 is read, a little left of and below the
    // centre.
    pixel.drawImage(canvas, Math.round(-canvas.width / 2) + 15, Math.round(-canvas.height / 2) - 15);
    return [...pixel.getImageData(0, 0, 1, 1).data];
  });
  // Relative, so shading does not matter: 180, 60, 50 is red because 180 exceeds twice 60. Equal
  // channels of 150 give grey, and 20, 20, 30 is dark.
  if (red > 2 * Math.max(green, blue)) return 'red';
  return Math.min(red, green, blue) > 60 ? 'grey' : 'dark';
}

test('a model shows the pictures that it holds, and calls no address for those that it lacks', async ({ page }) => {
  const called: string[] = [];
  // Attached before the page opens, so no request escapes it. The addresses that must not be
  // called all contain "outside".
  page.on('request', (request) => {
    if (request.url().includes('outside')) called.push(request.url());
  });
  await page.goto('/');
  const models = [
    ['inside.glb', glbFile({ ...cube, ...texturedCube(`data:image/png;base64,${redPicture}`) }), 'red'],
    ['absolute.glb', glbFile({ ...cube, ...texturedCube('https://example.com/outside.png') }), 'grey'],
    ['inside.fbx', fbxWith({ address: 'red.png', base64: redPicture }), 'red'],
    ['relative.fbx', fbxWith({ address: 'outside.png' }), 'grey'],
  ] as const;
  for (const [name, content, color] of models) {
    await importModel(page, name, content);
    await expect(status(page)).toContainText(`Loaded ${name}: 1 element in`);
    // Polled, because the status can appear before the picture is decoded and drawn. Grey is the
    // cube without its picture.
    await expect.poll(() => middleColor(page), { message: name, timeout: 30_000 }).toBe(color);
  }
  // Here the geometry itself lies in another file, so the import is refused, and the one element
  // in the status is that of the model loaded before.
  await importModel(page, 'split.gltf', gltfFile({ ...cube, buffers: [{ byteLength: 232, uri: 'outside.bin' }] }));
  await expect(status(page)).toContainText('use .glb if it does not. · 1 element');
  expect(called).toEqual([]);
});

test('a model packed with Draco is read by a decoder that comes with the application', async ({ page }) => {
  await page.goto('/');
  const file = gltfFile({ nodes: [{ mesh: 0, scale: [25_000, 25_000, 25_000] }], ...dracoCube });
  // Only the first request for the decoder is aborted. The second import must therefore ask for it
  // again instead of keeping the failure.
  await page.route(/draco.*\.wasm/, (route) => route.abort(), { times: 1 });
  await importModel(page, 'packed.gltf', file);
  await expect(status(page)).toContainText('The reader for compressed models could not be started.');
  await importModel(page, 'packed.gltf', file);
  await expect(status(page)).toHaveText(/^Loaded packed\.gltf: 1 element in .* Scaled by 0\.001 /);
});

test('the desktop host delivers models; a damaged one leaves the sample and its links', async ({ page }) => {
  // Stands in for the host before the application starts. The application passes its handler to
  // `onOpenFile`, which stores it globally, so that the test can call it with a name and bytes.
  await page.addInitScript(() => {
    const onOpenFile = (deliver: unknown) => void Object.assign(globalThis, { deliver });
    Object.assign(globalThis, { vantrelDesktop: { onOpenFile } });
  });
  const deliver = (name: string, text: string) =>
    page.evaluate(`deliver({ name: '${name}', bytes: new TextEncoder().encode(${JSON.stringify(text)}) })`);
  await page.goto('/');
  await fromFileMenu(page, /^Sample: Small RC/)();
  // The vertex has two coordinates instead of three. The ending in capitals still has to lead to
  // the STL reader, and the sample must survive the failure.
  await deliver('cut.STL', 'solid cube\nvertex 0 0');
  await expect(status(page)).toHaveText(/^Model load failed: The file is cut off.* · 58 elements · 58 links$/);
  // An edge of 25,000 is taken for millimetres and becomes 25 metres. OK answers the question
  // asked before the sample is replaced.
  await deliver('site.obj', objCube(25_000));
  await press(page, 'OK');
  await expect(status(page)).toContainText('0 existing links kept. Scaled by 0.001 (the file looks like millimetres).');
});
