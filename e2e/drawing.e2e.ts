import { expect, test } from '@playwright/test';
import { type IfcBox, ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { bridge, chooseFile, fromFileMenu } from './files';
import { failOnPageErrors, press, status } from './screen';
import { stillPicture, view } from './view-screen';

test.beforeEach(failOnPageErrors);

test('the picture comes back with its shadows when the graphics card has been reset', async ({ page }) => {
  test.slow();
  const complaints: string[] = [];
  page.on('console', (message) => {
    if (message.text().includes('Shader Error')) complaints.push(message.text());
  });
  const canvas = page.locator('.viewport canvas');
  const picture = () =>
    canvas.evaluate(async (view: HTMLCanvasElement) => {
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
      return view.toDataURL();
    });

  await page.goto('/');
  await fromFileMenu(page, 'Sample: Small RC building')();
  await expect(status(page)).toContainText('58 links');
  const begun = await picture();
  await page.getByRole('button', { name: 'Go to finish' }).click();
  await expect.poll(picture).not.toBe(begun);
  const finished = await picture();

  await canvas.evaluate(async (view: HTMLCanvasElement) => {
    const event = (name: string) => new Promise((resolve) => view.addEventListener(name, () => setTimeout(resolve)));
    const card = view.getContext('webgl2')!.getExtension('WEBGL_lose_context')!;
    card.loseContext();
    await event('webglcontextlost');
    card.restoreContext();
    await event('webglcontextrestored');
  });
  await expect.poll(async () => (await picture()) === finished).toBe(true);
  expect(complaints).toEqual([]);
});

test('a wall hides the edges behind it, also those that point at the camera', async ({ page }) => {
  test.slow();
  const wall: IfcBox = { name: 'Wall', center: [10, 5, 0], size: [0.2, 10, 20] };
  const beams = Array.from(
    { length: 60 },
    (_, at): IfcBox => ({
      name: 'Beam',
      center: [5, 2 + Math.floor(at / 10), (at % 10) - 4.5],
      size: [9, 0.1, 0.1],
      color: '#ffffff',
    }),
  );
  await page.clock.install();
  await page.goto('/');
  await chooseFile(page, bridge, fromFileMenu(page, /^Import schedule/));
  const content = Buffer.from(await ifcFile({ boxes: [wall, ...beams] }));
  await chooseFile(page, { name: 'wall.ifc', content }, fromFileMenu(page, 'Import 3D model…'));
  await expect(status(page)).toContainText('Loaded wall.ifc: 61 elements');
  await press(page, 'Link by hand');
  await page.getByTitle('Look from a standard direction').selectOption('Right');
  await stillPicture(page);
  const colours = await view(page).evaluate((canvas: HTMLCanvasElement) => {
    const copy = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d')!;
    copy.drawImage(canvas, 0, 0);
    const side = Math.round(canvas.width / 5);
    const { data } = copy.getImageData((canvas.width - side) / 2, (canvas.height - side) / 2, side, side);
    return new Set(new Uint32Array(data.buffer)).size;
  });
  expect(colours).toBe(1);
});
