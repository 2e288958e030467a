/*
 * Works the tools of the 3D view: section planes and box, legend, standard directions and linking
 * by keys. What the view shows is compared as whole pictures of the canvas, so a test first keeps
 * a picture and later expects exactly that one again, or a different one. Such a check holds only
 * if date, selection and camera are the same as before, which is why some steps merely undo
 * earlier ones. Each test starts with the small building loaded.
 */
import { expect, type Page, test } from '@playwright/test';
import { fromFileMenu } from './files';
import { failOnPageErrors, press, row, status } from './screen';
import { picture, stillPicture } from './view-screen';

const sections = (page: Page) => page.getByRole('region', { name: 'Sections' });
/**
 * The search stays inside the Sections panel, so a control of the same name elsewhere on the page
 * cannot match.
 */
const box = (page: Page, name: string) => sections(page).getByRole('checkbox', { name });
const slider = (page: Page, name: string) => sections(page).getByRole('slider', { name });
const legend = (page: Page) => page.getByRole('region', { name: 'Legend' });

async function select(page: Page, type: string) {
  await page.getByRole('combobox', { name: 'Value' }).selectOption(type);
  await press(page, 'Select');
}

// Hooks run in the order they are declared, so the error watch is on before the next one loads the
// page.
test.beforeEach(failOnPageErrors);
test.beforeEach(async ({ page }) => {
  await page.goto('/');
  await fromFileMenu(page, /RC building/)();
  await expect(status(page)).toContainText('58 links');
});

test('planes and a box cut the model open, and the legend tells date and colours', async ({ page }) => {
  await press(page, 'Sections');
  await expect(sections(page)).toContainText('No section planes yet. Add one across X, the height or Z.');
  await expect(sections(page).getByRole('button', { name: 'Clear' })).toBeDisabled();
  const whole = await picture(page);

  await press(page, '+ Height');
  await expect(slider(page, 'Position of the Height plane')).toHaveValue('0.6');
  // The canvas is redrawn some time after the click, so the picture is polled rather than read
  // once.
  await expect.poll(() => picture(page)).not.toBe(whole);
  const below = await picture(page);
  await press(page, 'Keep the other side');
  await expect.poll(() => picture(page)).not.toBe(below);
  await page.getByRole('radio', { name: 'P6' }).click();
  // The plane must survive the change of layout and back with its side still turned: only then
  // does one more turn give the first cut again.
  await page.getByRole('radio', { name: '4D' }).click();
  await press(page, 'Keep the other side');
  await expect.poll(() => picture(page)).toBe(below);
  await expect(page.getByRole('button', { name: 'Sections •' })).toBeVisible();
  await box(page, 'Use the Height plane').uncheck();
  await expect.poll(() => picture(page)).toBe(whole);
  // The name has to match exactly, because 'Sections •', which marks a cut that is in use, would
  // match as well.
  await expect(page.getByRole('button', { name: 'Sections', exact: true })).toBeVisible();

  await select(page, 'IfcFooting');
  await press(page, 'Fit to selection');
  await expect.poll(async () => Number(await slider(page, 'Height maximum').inputValue())).toBeLessThan(0.3);
  // A selection changes the colours in the picture too. With it cleared, the difference from the
  // whole model can only come from the box.
  await press(page, 'Clear selection');
  await expect.poll(() => picture(page)).not.toBe(whole);

  await box(page, 'Show the legend and date').check();
  await expect(legend(page)).toHaveText(/^20-Apr-26.*Install.*Temporary/);
  await press(page, 'Forward 1 day');
  await expect(legend(page)).toContainText('21-Apr-26');
  await press(page, 'Animation');
  await expect(legend(page)).toBeHidden();
  await press(page, 'Animation');
  // This goes back to 20-Apr-26, the date at which the whole model was pictured; on the next day
  // the picture need not be the same.
  await press(page, 'Back 1 day');

  await press(page, 'Clear');
  await expect.poll(() => picture(page)).toBe(whole);
  await expect(box(page, 'Section box')).not.toBeChecked();
  // Clear removes the cuts but not the legend. The pictures could still be equal, as they hold the
  // canvas alone and not what lies over it.
  await expect(legend(page)).toBeVisible();

  await press(page, '+ X');
  await fromFileMenu(page, /220 kV/)();
  await expect(sections(page)).toContainText('No section planes yet.');
});

test('in a small view, a panel makes room for the banner and the legend, and can be scrolled', async ({ page }) => {
  await row(page, 'SW-110').click();
  await press(page, 'Task');
  // The edit brings up the banner that the panel has to make room for.
  await page.getByLabel('Original duration (days)').fill('9');
  await press(page, 'Sections');
  await press(page, '+ Height');
  await box(page, 'Section box').check();
  await box(page, 'Show the legend and date').check();
  await page.setViewportSize({ width: 1024, height: 560 });
  const banner = (await page.locator('.banner', { hasText: 'has been edited' }).boundingBox())!;
  const panel = (await sections(page).boundingBox())!;
  // The panel has to fit between the two: its top below the banner and its bottom above the
  // legend.
  expect(panel.y).toBeGreaterThan(banner.y + banner.height);
  expect(panel.y + panel.height).toBeLessThan((await legend(page).boundingBox())!.y);
  // The click works only if the button can be scrolled into sight within the shortened panel.
  await press(page, 'Clear');
  await expect(page.getByRole('button', { name: 'Sections', exact: true })).toBeVisible();

  // A view of the usual width has no room for both either, so the panels take turns.
  await page.setViewportSize({ width: 1440, height: 900 });
  const explode = page.getByRole('slider', { name: 'Explode' });
  // Sections is still open from above, so each press has to open one panel and close the other, in
  // both directions.
  for (const [name, isTeardown] of [
    ['Teardown', true],
    ['Sections', false],
    ['Teardown', true],
  ] as const) {
    await press(page, name);
    await expect(explode).toBeVisible({ visible: isTeardown });
    await expect(sections(page)).toBeVisible({ visible: !isTeardown });
  }
});

test('the view turns to a chosen direction, also to the same one again', async ({ page }) => {
  const directions = page.getByRole('combobox', { name: 'Look from a standard direction' });
  // The clock has to be installed first, since stillPicture moves it forward.
  await page.clock.install();
  const start = await stillPicture(page);
  await directions.selectOption('Top');
  // The list goes back to its empty entry. A list that still stood on Top would report no change
  // when Top is chosen again.
  await expect(directions).toHaveValue('');
  const top = await stillPicture(page);
  expect(top).not.toBe(start);
  // The key moves the camera away from the top view, so that choosing Top a second time has
  // something to do.
  await page.locator('.viewport canvas').press('a');
  await expect.poll(() => picture(page)).not.toBe(top);
  await directions.selectOption('Top');
  await expect.poll(() => picture(page)).toBe(top);
});

test('Ctrl+Shift+A links the selection, says what is missing, and keeps out of fields and dialogs', async ({
  page,
}) => {
  const linkByKeys = () => page.keyboard.press('Control+Shift+A');
  const hint = 'To link: select elements in the 3D view and one task, then push Ctrl+Shift+A.';
  await row(page, 'MS-000').click();
  // A task is selected but no element, so there is nothing to link and the hint is given instead.
  await linkByKeys();
  await expect(status(page)).toContainText(hint);

  await select(page, 'IfcFooting');
  await page.getByRole('searchbox', { name: 'Filter tasks' }).focus();
  await linkByKeys();
  await press(page, 'Getting Started');
  await expect(page.getByRole('dialog')).toBeVisible();
  await linkByKeys();
  await page.keyboard.press('Escape');
  // Had the keys worked in the search field or behind the dialog, the status would tell of links
  // instead of the selection.
  await expect(status(page)).toContainText('Selected 12 elements');

  await row(page, 'MS-000').click();
  await linkByKeys();
  await expect(status(page)).toContainText('Linked 12 elements to MS-000 (Install).');
  await page.getByRole('combobox', { name: 'Profile' }).selectOption('Temporary');
  await row(page, 'MS-000').click();
  await linkByKeys();
  // The building starts with 58 links and the 12 footings add 12, which makes 70. Linking the same
  // elements to the same task with another profile replaces their links; adding them once more
  // would give 82.
  await expect(status(page)).toContainText('Linked 12 elements to MS-000 (Temporary). · 58 elements · 70 links');
  // A stored profile name that does not exist must not stop the linking: it falls back to Install,
  // without the page being loaded again.
  await page.evaluate(() => localStorage.setItem('vantrel.linkProfile', 'gone'));
  await linkByKeys();
  await expect(status(page)).toContainText('(Install)');
});
