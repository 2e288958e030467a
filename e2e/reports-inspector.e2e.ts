/*
 * Drives the inspector beside a dashboard through the life of a card, the settings of a page, and
 * pictures that are read slowly. The tests import a small dashboard, act through the inspector and
 * read the cards or the page head. Undo runs through the first two: changes made close together
 * count as one step, so a pause is needed wherever two have to stay apart. The last test holds
 * back the reading of pictures until another dashboard is on screen.
 */
import { expect, type Page, test } from '@playwright/test';
import { chooseFile } from './files';
import { openBuilding } from './p6-screen';
import { barButton, card, cards, entry, inspector, openDashboard, startFrom } from './reports-screen';
import { failOnPageErrors, stopDate } from './screen';

test.beforeEach(failOnPageErrors);

const tab = (page: Page, name: string) => inspector(page).getByRole('tab', { name });
const undo = (page: Page) => barButton(page, 'Undo');
/**
 * The title doubles as the id. Each card is six of twelve columns wide, so the two fill one row.
 */
const notes = ['One', 'Two'].map((title) => ({ id: title, kind: 'text', title, w: 6, h: 1, text: 'Note' }));

test('a card is added, given another look, moved and removed, and all of it is taken back', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { name: 'Notes', widgets: notes });
  const titles = cards(page).locator('h3');
  const redo = barButton(page, 'Redo');

  // A new card goes to the end, is selected and scrolled into view, and the inspector turns to its
  // data.
  await page.locator('.gallery-item', { hasText: 'Plan vs actual by group' }).click();
  await expect(titles).toHaveText(['One', 'Two', 'Plan vs actual by group']);
  const bars = card(page, 'Plan vs actual by group');
  await expect(bars).toHaveClass(/selected/);
  await expect(bars).toBeInViewport();
  await expect(tab(page, 'Data')).toHaveAttribute('aria-selected', 'true');

  await tab(page, 'Look').click();
  await inspector(page).getByTitle('Width in twelfths').selectOption('12/12 (full)');
  // Only the width was chosen, so the height of 2 stays as it was.
  await expect(bars.getByTitle('Width × height')).toHaveText('12×2');
  await inspector(page).getByRole('button', { name: 'Filled' }).click();
  await expect(bars).toHaveClass(/head-filled/);
  const background = inspector(page).getByRole('group', { name: 'Card background' });
  await background.getByRole('button', { name: 'Blue black' }).click();
  // The text turns white on the dark background and must not stay white on the light one, where it
  // could not be read.
  await expect(bars).toHaveCSS('color', 'rgb(255, 255, 255)');
  await background.getByRole('button', { name: 'Cream' }).click();
  await expect(bars).not.toHaveCSS('color', 'rgb(255, 255, 255)');
  // Checked before the box is ticked, since otherwise the text found afterwards would prove
  // nothing.
  await expect(bars).not.toContainText('Forecast');
  await inspector(page).getByLabel('Forecast').check();
  await expect(bars).toContainText('Forecast');

  await inspector(page).getByRole('button', { name: '← Earlier' }).click();
  await expect(titles).toHaveText(['One', 'Plan vs actual by group', 'Two']);
  // Changes that follow each other at once are taken back together.
  await page.waitForTimeout(800);
  await inspector(page).getByRole('button', { name: 'Remove' }).click();
  await expect(titles).toHaveText(['One', 'Two']);
  // With the selected card gone, the inspector falls back to the list of widgets.
  await expect(tab(page, 'Add widget')).toHaveAttribute('aria-selected', 'true');

  // One step brings back the card with the look it had, because the pause has kept the removal
  // apart from the changes before it.
  await undo(page).click();
  await expect(bars).toHaveClass(/head-filled/);
  // How many steps there are depends on how fast the changes came, so the test goes back until
  // nothing is left. Then only the two imported cards remain.
  while (await undo(page).isEnabled()) await undo(page).click();
  await expect(titles).toHaveText(['One', 'Two']);

  // What changes nothing is no step, so that what was taken back can still be brought back.
  await card(page, 'One').click();
  // One is already the first card, and its heading is already plain, so neither button has
  // anything to change.
  await inspector(page).getByRole('button', { name: '← Earlier' }).click();
  await tab(page, 'Look').click();
  await inspector(page).getByRole('button', { name: 'Plain' }).click();
  await page.keyboard.press('Escape');
  await expect(tab(page, 'Add widget')).toBeVisible();
  await expect(redo).toBeEnabled();
  // A single redo has to bring the added card back, which would fail if the idle presses had
  // counted as steps.
  await redo.click();
  await expect(bars).toBeVisible();
});

test('a page is given its spacing in one step of undo, a title, and a logo that is made small', async ({ page }) => {
  await stopDate(page);
  await openBuilding(page);
  await openDashboard(page, { name: 'Notes', widgets: notes });
  await tab(page, 'Page & theme').click();
  const grid = page.locator('.dash-grid');
  // The spacing starts at 12 and grows by 2 with each key. Waiting for the label makes sure that a
  // press has arrived before the next one is sent.
  for (const size of [14, 16, 18, 20]) {
    await inspector(page)
      .getByLabel(/^Spacing/)
      .press('ArrowRight');
    await expect(inspector(page)).toContainText(`Spacing ${size}px`);
  }
  await expect(grid).toHaveCSS('gap', '20px');
  await undo(page).click();
  // One undo goes from 20 straight to 12, and no step is left, so the four presses were taken as
  // one.
  await expect(grid).toHaveCSS('gap', '12px');
  await expect(undo(page)).toBeDisabled();

  const head = page.locator('.page-head.not-printed');
  // The placeholder is replaced by the project's code and name, and an empty header hides the page
  // head altogether.
  await inspector(page).getByLabel('Header').fill('{project}');
  await expect(head).toContainText('DEMO-RC – ');
  await inspector(page).getByLabel('Header').fill('');
  await expect(head).toBeHidden();

  // The button has one name without a picture and another with one, so the pattern finds it before
  // and after a logo is set.
  const choose = inspector(page).getByRole('button', { name: /^(Choose image|Change)…$/ });
  const drawing = (length: number) => ({ name: 'logo.svg', content: svgOf(length), mimeType: 'image/svg+xml' });
  const refusal = inspector(page).getByText('That image is too large. Use one under 300 kB.');
  // The file is called a PNG but holds plain text. The button has to be usable again after that
  // failure, or no other picture could be chosen.
  await chooseFile(page, { name: 'notes.png', content: 'Not a picture' }, () => choose.click());
  await expect(choose).toBeEnabled();
  // The refused file comes first: the head stays hidden, so nothing of it was kept. The smaller
  // one then also has to clear the message.
  await chooseFile(page, drawing(350_000), () => choose.click());
  await expect(refusal).toBeVisible();
  await expect(head).toBeHidden();
  await chooseFile(page, drawing(250_000), () => choose.click());
  await expect(head.locator('img')).toHaveAttribute('src', /^data:image\/svg/);
  await expect(refusal).toBeHidden();
  // The picture is drawn in the page, and what follows the comma of its data URL is the base64
  // content of the file.
  const thin = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 3000, height: 1 });
    return canvas.toDataURL().split(',')[1];
  });
  await chooseFile(page, { name: 'line.png', content: Buffer.from(thin, 'base64') }, () => choose.click());
  await expect(head.locator('img')).toHaveJSProperty('naturalWidth', 600);
  // Shrinking 3000 to 600 is a fifth, which would leave a height of 0.2. It has to stay at 1, as a
  // picture without height could not be drawn.
  await expect(head.locator('img')).toHaveJSProperty('naturalHeight', 1);
  await inspector(page).getByRole('button', { name: 'Remove' }).click();
  await expect(head).toBeHidden();
});

test('pictures go where they were chosen for, though another dashboard is shown by then', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { name: 'Site', widgets: [{ id: 'p', kind: 'image', title: 'Photo', w: 6, h: 1 }] });
  const pixel = await page.evaluate(() => {
    const read = window.createImageBitmap;
    const isAsked = new Promise((resolve) => window.addEventListener('read-pictures', resolve));
    // Every reading of a picture now waits for the event "read-pictures", so the test decides when
    // it goes on. The original function is kept in read and called then.
    window.createImageBitmap = (picture: ImageBitmapSource) => isAsked.then(() => read(picture));
    return document.createElement('canvas').toDataURL().split(',')[1];
  });
  const file = { name: 'photo.png', content: Buffer.from(pixel, 'base64') };
  const choose = () => page.getByRole('button', { name: 'Choose image…' }).click();

  await tab(page, 'Page & theme').click();
  // The first picture is meant for the page, the second for the card Photo, and both are still
  // waiting when the other dashboard is begun.
  await chooseFile(page, file, choose);
  await card(page, 'Photo').click();
  await chooseFile(page, file, choose);
  await startFrom(page, 'Blank dashboard');
  // The empty dashboard must be on screen before the pictures are let go, or they could arrive
  // while Site is still shown.
  await expect(cards(page)).toHaveCount(0);
  await page.evaluate(() => window.dispatchEvent(new Event('read-pictures')));
  await entry(page, 'Site').click();
  await expect(card(page, 'Photo').getByRole('img')).toBeVisible();
  // Opening a dashboard from the list does not start customising it, and the logo is checked in
  // the inspector.
  await page.getByRole('button', { name: 'Customise' }).click();
  await tab(page, 'Page & theme').click();
  await expect(page.getByRole('img', { name: 'Logo', exact: true })).toBeVisible();
});

function svgOf(length: number): string {
  // Spaces in a comment make the file large without changing the drawing: 350,000 asks for 349,921
  // of them. A length below 79 would make repeat throw.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"><!--${' '.repeat(length - 79)}--></svg>`;
}
