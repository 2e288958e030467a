import { expect, test } from '@playwright/test';
import { fromFileMenu } from './files';
import { failOnPageErrors, status } from './screen';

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
