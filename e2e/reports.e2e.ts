/*
 * Covers the life of a dashboard in the browser: made from a template, renamed, edited, undone,
 * kept over a reload, deleted, exported and imported. The recurring question is whose keys and
 * data are meant, since Delete, undo and save exist for the name field, the dashboard and the
 * project alike. The first test therefore changes the project before it opens the reports, and
 * looks at that change again at the end.
 */
import { expect, type Page, test } from '@playwright/test';
import { chooseFile, downloadedFile } from './files';
import { activityRow, openBuilding, startInP6 } from './p6-screen';
import { cards, entry, startFrom } from './reports-screen';
import { failOnPageErrors, stopDate } from './screen';

test.beforeEach(failOnPageErrors);

const reports = (page: Page) => page.locator('.reports');
/**
 * Searches the reports alone, so a button of the same name elsewhere on the page is not pressed.
 */
const button = (page: Page, name: string) => reports(page).getByRole('button', { name, exact: true });
const nameField = (page: Page) => page.getByLabel('Dashboard name');
const openReports = (page: Page) => page.getByRole('radio', { name: 'Reports' }).click();

async function fromMore(page: Page, item: string): Promise<void> {
  await button(page, 'More').click();
  await page.getByRole('menuitem', { name: item }).click();
}

test('a dashboard is made one’s own while the project stays as it is', async ({ page }) => {
  // Edits made at the same instant join into one undo step. With a running clock a slow machine
  // could split the typing below into several.
  await stopDate(page);
  await openBuilding(page);
  const activity = activityRow(page, 'ST-210');
  await activity.click();
  await page.keyboard.press('Delete');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await expect(activity).toHaveCount(0);

  await openReports(page);
  await startFrom(page, 'Project status');
  await expect(nameField(page)).toHaveValue('Project status');
  const count = await cards(page).count();

  await nameField(page).fill('');
  // Clearing the field and typing 13 characters must count as one step: the single undo below goes
  // from "Board meeting" straight back to "Project status".
  await nameField(page).pressSequentially('Board meeting');
  await expect(entry(page, 'Board meeting')).toBeVisible();
  // The name is not what Delete and Ctrl+Z are about in the field.
  await nameField(page).press('Delete');
  await expect(cards(page)).toHaveCount(count);
  await button(page, 'Undo (Ctrl+Z)').click();
  await expect(nameField(page)).toHaveValue('Project status');
  await page.keyboard.press('Control+Y');
  await expect(nameField(page)).toHaveValue('Board meeting');

  // The click lands near the upper left corner of the card to select it, which is what Delete acts
  // on next.
  await cards(page)
    .first()
    .click({ position: { x: 40, y: 16 } });
  await page.keyboard.press('Delete');
  await expect(cards(page)).toHaveCount(count - 1);
  await page.keyboard.press('Control+Z');
  await expect(cards(page)).toHaveCount(count);
  await button(page, 'Done').click();
  // With editing done, this undo must not reach the project behind the reports. If it did, ST-210
  // would be back at the end.
  await page.keyboard.press('Control+Z');
  await page.keyboard.press('Control+S');
  await expect(reports(page).getByRole('status')).toContainText('Saved DEMO-RC to This browser (version 1).');
  await button(page, 'Back to the schedule').click();
  // Seeing another activity first proves that the table is drawn. Without it, a count of 0 for
  // ST-210 would also pass on an empty screen.
  await expect(activityRow(page, 'ST-300')).toBeVisible();
  await expect(activity).toHaveCount(0);
});

test('what is typed just before a reload is kept', async ({ page }) => {
  await startInP6(page);
  await openReports(page);
  await expect(reports(page)).toContainText('Pick a template on the left to begin.');
  await startFrom(page, 'Blank dashboard');
  await nameField(page).fill('Weekly');
  // Nothing is awaited between typing and reloading, so a save that is merely delayed would lose
  // the name.
  await page.reload();
  await openReports(page);
  await expect(reports(page).getByRole('heading', { name: 'Weekly' })).toBeVisible();

  await fromMore(page, 'Delete dashboard');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await expect(reports(page)).toContainText('No dashboards yet.');
  // The second reload shows that the deletion was stored too, not just taken off the screen.
  await page.reload();
  await openReports(page);
  await expect(reports(page)).toContainText('No dashboards yet.');
});

test('a dashboard travels as a file; another file is refused', async ({ page }) => {
  await startInP6(page);
  await openReports(page);
  const importing = () => startFrom(page, 'Import…');
  // Valid JSON with the right key but a number for its value, so parsing alone cannot be what
  // refuses it.
  await chooseFile(page, { name: 'a.json', content: '{"widgets": 5}' }, importing);
  await expect(page.getByRole('alert')).toHaveText('Not a Vantrel dashboard file.');

  await startFrom(page, 'Planning dashboard');
  await nameField(page).fill('Monthly / Q3 report');
  const file = await downloadedFile(page, () => fromMore(page, 'Export dashboard file (.json)'));
  expect(file.name).toBe('Monthly_Q3_report.vantrel-dashboard.json');
  const count = await cards(page).count();
  // Somebody has spoilt the file: it must neither crash the page nor call a stranger's server.
  const { widgets, ...others } = JSON.parse(String(file.content));
  const picture = { kind: 'image', title: 'Photo', image: 'https://stranger.example/pixel.gif' };
  const content = JSON.stringify({ ...others, name: 'Spoilt', slices: 'x', widgets: [null, ...widgets, picture] });
  // Listens before the import, because the picture would be requested as soon as its card is
  // drawn.
  page.on('request', (request) => expect(request.url()).not.toContain('stranger'));
  await chooseFile(page, { name: 'b.json', content }, importing);
  await expect(page.getByRole('status')).toContainText(['Imported "Spoilt".']);
  // The null entry is dropped and the picture keeps its card: count + 2 entries in the file give
  // count + 1 cards.
  await expect(cards(page)).toHaveCount(count + 1);
});
