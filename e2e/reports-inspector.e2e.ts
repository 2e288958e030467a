import { expect, test } from '@playwright/test';
import { chooseFile } from './files';
import { openBuilding } from './p6-screen';
import { card, cards, entry, openDashboard, startFrom } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const notes = ['One', 'Two'].map((title) => ({ id: title, kind: 'text', title, w: 6, h: 1, text: 'Note' }));

test('a card is added, given another look, moved and removed, and all of it is taken back', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { name: 'Notes', widgets: notes });
  const inspector = page.getByRole('complementary', { name: 'Inspector' });
  const tab = (name: string) => inspector.getByRole('tab', { name });
  const titles = cards(page).locator('h3');
  const [undo, redo] = ['Undo', 'Redo'].map((name) => page.getByRole('main').getByRole('button', { name }));

  await page.locator('.gallery-item', { hasText: 'Plan vs actual by group' }).click();
  await expect(titles).toHaveText(['One', 'Two', 'Plan vs actual by group']);
  const bars = card(page, 'Plan vs actual by group');
  await expect(bars).toHaveClass(/selected/);
  await expect(bars).toBeInViewport();
  await expect(tab('Data')).toHaveAttribute('aria-selected', 'true');

  await tab('Look').click();
  await inspector.getByTitle('Width in twelfths').selectOption('12/12 (full)');
  await expect(bars.getByTitle('Width × height')).toHaveText('12×2');
  await inspector.getByRole('button', { name: 'Filled' }).click();
  await expect(bars).toHaveClass(/head-filled/);
  const background = inspector.getByRole('group', { name: 'Card background' });
  await background.getByRole('button', { name: '#1b2330' }).click();
  await expect(bars).toHaveCSS('color', 'rgb(255, 255, 255)');
  await background.getByRole('button', { name: '#fff8e8' }).click();
  await expect(bars).not.toHaveCSS('color', 'rgb(255, 255, 255)');
  await expect(bars).not.toContainText('Forecast');
  await inspector.getByLabel('Forecast').check();
  await expect(bars).toContainText('Forecast');

  await inspector.getByRole('button', { name: '← Earlier' }).click();
  await expect(titles).toHaveText(['One', 'Plan vs actual by group', 'Two']);
  // Changes that follow each other at once are taken back together.
  await page.waitForTimeout(800);
  await inspector.getByRole('button', { name: 'Remove' }).click();
  await expect(titles).toHaveText(['One', 'Two']);
  await expect(tab('Add widget')).toHaveAttribute('aria-selected', 'true');

  await undo.click();
  await expect(bars).toHaveClass(/head-filled/);
  while (await undo.isEnabled()) await undo.click();
  await expect(titles).toHaveText(['One', 'Two']);

  // What changes nothing is no step, so that what was taken back can still be brought back.
  await card(page, 'One').click();
  await inspector.getByRole('button', { name: '← Earlier' }).click();
  await tab('Look').click();
  await inspector.getByRole('button', { name: 'Plain' }).click();
  await page.keyboard.press('Escape');
  await expect(tab('Add widget')).toBeVisible();
  await expect(redo).toBeEnabled();
  await redo.click();
  await expect(bars).toBeVisible();
});

test('a picture is made small, and a file that is none changes nothing', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { name: 'Notes', widgets: notes });
  await page.getByRole('tab', { name: 'Page & theme' }).click();
  const choose = page.getByRole('button', { name: 'Choose image…' });
  const logo = page.getByRole('img', { name: 'Logo', exact: true });
  const thin = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 3000, height: 1 });
    return canvas.toDataURL().split(',')[1];
  });

  await chooseFile(page, { name: 'notes.png', content: 'Not a picture' }, () => choose.click());
  await expect(choose).toBeEnabled();
  await chooseFile(page, { name: 'line.png', content: Buffer.from(thin, 'base64') }, () => choose.click());
  await expect(logo).toHaveJSProperty('naturalWidth', 600);
  await expect(logo).toHaveJSProperty('naturalHeight', 1);
});

test('pictures go where they were chosen for, though another dashboard is shown by then', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { name: 'Site', widgets: [{ id: 'p', kind: 'image', title: 'Photo', w: 6, h: 1 }] });
  const pixel = await page.evaluate(() => {
    const read = window.createImageBitmap;
    const isAsked = new Promise((resolve) => window.addEventListener('read-pictures', resolve));
    window.createImageBitmap = (picture: ImageBitmapSource) => isAsked.then(() => read(picture));
    return document.createElement('canvas').toDataURL().split(',')[1];
  });
  const file = { name: 'photo.png', content: Buffer.from(pixel, 'base64') };
  const choose = () => page.getByRole('button', { name: 'Choose image…' }).click();

  await page.getByRole('tab', { name: 'Page & theme' }).click();
  await chooseFile(page, file, choose);
  await card(page, 'Photo').click();
  await chooseFile(page, file, choose);
  await startFrom(page, 'Blank dashboard');
  await expect(cards(page)).toHaveCount(0);
  await page.evaluate(() => window.dispatchEvent(new Event('read-pictures')));
  await entry(page, 'Site').click();
  await expect(card(page, 'Photo').getByRole('img')).toBeVisible();
  await page.getByRole('button', { name: 'Customise' }).click();
  await page.getByRole('tab', { name: 'Page & theme' }).click();
  await expect(page.getByRole('img', { name: 'Logo', exact: true })).toBeVisible();
});
