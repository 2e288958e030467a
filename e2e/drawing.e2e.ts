/*
 * Judges the 3D view by its pixels. One test takes a picture of the finished building, makes the
 * canvas lose and regain its WebGL context, and waits for the identical picture. The other two
 * build a small model in code, an IFC wall with beams behind it and an OBJ tank with a lid, look
 * at it from a standard direction and count the colours in the middle of the canvas.
 */
import { expect, type Page, test } from '@playwright/test';
import { type IfcBox, ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { bridge, chooseFile, fromFileMenu } from './files';
import { failOnPageErrors, press, status } from './screen';
import { stillPicture, view } from './view-screen';

test.beforeEach(failOnPageErrors);

test('the picture comes back with its shadows when the graphics card has been reset', async ({ page }) => {
  test.slow();
  // Filled from before the page loads, so that shader errors of the first start count as well as
  // those after the reset.
  const complaints: string[] = [];
  page.on('console', (message) => {
    if (message.text().includes('Shader Error')) complaints.push(message.text());
  });
  const canvas = page.locator('.viewport canvas');
  const picture = () =>
    canvas.evaluate(async (view: HTMLCanvasElement) => {
      // Lets three frames pass, so that pending changes are drawn. The code after the last one
      // still runs before the browser shows that frame, when the drawing buffer may be cleared.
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
    // Resolves one task after the event, when the page's own listeners for it have run too.
    const event = (name: string) => new Promise((resolve) => view.addEventListener(name, () => setTimeout(resolve)));
    const card = view.getContext('webgl2')!.getExtension('WEBGL_lose_context')!;
    // The event is sent later and not during this call, so a listener added on the next line still
    // gets it. The context can be restored only after the loss has been announced, hence the wait
    // in between.
    card.loseContext();
    await event('webglcontextlost');
    card.restoreContext();
    await event('webglcontextrestored');
  });
  await expect.poll(async () => (await picture()) === finished).toBe(true);
  expect(complaints).toEqual([]);
});

/** How many pixels have each colour in the middle of a model, seen from one side. */
async function coloursInMiddle(page: Page, model: { name: string; content: string | Buffer }, side: string) {
  await page.clock.install();
  await page.goto('/');
  await chooseFile(page, bridge, fromFileMenu(page, /^Import schedule/));
  await chooseFile(page, model, fromFileMenu(page, 'Import 3D model…'));
  await expect(status(page)).toContainText(`Loaded ${model.name}`);
  await press(page, 'Link by hand');
  await page.getByTitle('Look from a standard direction').selectOption(side);
  await stillPicture(page);
  const counts = await view(page).evaluate((canvas: HTMLCanvasElement) => {
    const copy = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d')!;
    copy.drawImage(canvas, 0, 0);
    // A centred square a fifth as wide as the canvas: at a width of 1000 it has 200 by 200 pixels
    // and starts at x = 400.
    const side = Math.round(canvas.width / 5);
    const { data } = copy.getImageData((canvas.width - side) / 2, (canvas.height - side) / 2, side, side);
    const counts: Record<number, number> = {};
    // Reads the four bytes of a pixel as one number, so that each combination of red, green, blue
    // and alpha is one key.
    for (const colour of new Uint32Array(data.buffer)) counts[colour] = (counts[colour] ?? 0) + 1;
    return counts;
  });
  return Object.values(counts);
}

test('a wall hides the edges behind it, also those that point at the camera', async ({ page }) => {
  test.slow();
  // The wall reaches from x = 9.9 to 10.1. The beams run along x from 0.5 to 9.5 and so end just
  // behind it, in six rows of ten; number 37, for instance, lies at y = 5 and z = 2.5.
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
  const content = Buffer.from(await ifcFile({ boxes: [wall, ...beams] }));
  // A single colour means that no edge or face of the white beams shows through the wall.
  expect(await coloursInMiddle(page, { name: 'wall.ifc', content }, 'Right')).toHaveLength(1);
});

/** An upright cylinder of the OBJ format, whose vertices are numbered through all of the file. */
function cylinder(name: string, radius: number, sides: number, verticesBefore: number): string {
  const lines = [`o ${name}`];
  // OBJ counts vertices from 1, and each side adds two, the lower one first. The lid comes after
  // the 8 vertices of the tank, so its first is 9, and the remainder leads from the last side back
  // to it.
  const around = (at: number) => verticesBefore + 1 + 2 * (at % sides);
  for (let at = 0; at < sides; at++) {
    const angle = (2 * Math.PI * at) / sides;
    for (const y of [0, 1]) lines.push(`v ${radius * Math.cos(angle)} ${y} ${-radius * Math.sin(angle)}`);
    lines.push(`f ${around(at)} ${around(at + 1)} ${around(at + 1) + 1} ${around(at) + 1}`);
  }
  const rim = Array.from({ length: sides }, (_, at) => around(at));
  // The upper rim is listed before `reverse` turns the array round in place, so the two ends face
  // opposite ways. The empty last entry ends the text with a line break, which keeps the next
  // cylinder on a line of its own.
  return [...lines, `f ${rim.map((vertex) => vertex + 1).join(' ')}`, `f ${rim.reverse().join(' ')}`, ''].join('\n');
}

test('a round thing keeps its outline when each of its sides is shorter than a pixel', async ({ page }) => {
  test.slow();
  // The top of a lid lies flush in that of the tank, so that only its outline tells them apart.
  const content = cylinder('Tank', 10, 4, 0) + cylinder('Lid', 1.5, 400, 8);
  // The largest count is the plain surface and is set aside; what remains are the pixels of the
  // outline.
  const [, ...others] = (await coloursInMiddle(page, { name: 'tank.obj', content }, 'Top')).sort((a, b) => b - a);
  expect(others.reduce((sum, count) => sum + count, 0)).toBeGreaterThan(100);
});
