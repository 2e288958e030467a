/*
 * Works the Projects window with projects kept in the browser: filing them under nodes, ranking,
 * opening, saving and deleting them. The second and third tests open another window on the same
 * database, so that one side acts on a list or a copy which the other has made stale. Version
 * numbers in the status line show how often a project was really stored. The helpers find rows of
 * the tree by name anew at each use, so they keep working after the list is redrawn.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import {
  activityRows,
  fromMenu,
  openProject,
  p6Status,
  paneTool,
  showWindow,
  startInP6,
  storeProject,
} from './p6-screen';
import { failOnPageErrors, openWindow } from './screen';

test.beforeEach(failOnPageErrors);

const project = (projectCode: string) => exampleProject({ A: {}, B: {} }, [], { projectCode, projectName: 'Bridge' });
const tree = (page: Page) => page.getByRole('treegrid');
/**
 * A string matches any part of the row's name, so P-1 would also find P-10. Codes used in one test
 * must not contain each other.
 */
const treeRow = (page: Page, name: string | RegExp) => tree(page).getByRole('row', { name });
const click = (page: Page, name: string, ...modifiers: ('ControlOrMeta' | 'Shift')[]) =>
  treeRow(page, name).locator('td').first().click({ modifiers });
const tools = (page: Page) => page.locator('.p6-panetools');

async function addEps(page: Page, node: string): Promise<void> {
  await paneTool(page, 'Add EPS…').click();
  await page.getByLabel('Answer').fill(node);
  await page.getByRole('button', { name: 'OK', exact: true }).click();
}

test('stored projects are filed, ranked and opened, by mouse and by keys', async ({ page }) => {
  await startInP6(page);
  await storeProject(page, project('P-2'));
  await storeProject(page, project('P-10'));
  // What someone else has broken must not break the window.
  await page.evaluate(() => localStorage.setItem('vantrel.eps.v1', '[5,["CIV | Civil works"],[{}]]'));
  await showWindow(page, 'Projects');
  await click(page, 'CIV');
  // A blank answer adds no node: the five rows expected below leave no room for one. CIV stays
  // selected, so that ROADS is then created beneath it.
  await addEps(page, ' ');
  await addEps(page, 'ROADS | Roads');
  // The order of the codes is by number, P-2 before P-10, where plain text order would put P-10
  // first.
  await expect(tree(page).getByRole('row')).toContainText(['Project ID', 'CIV', 'ROADS', 'P-2', 'P-10']);

  await click(page, 'P-10');
  await click(page, 'P-2', 'Shift');
  await expect(paneTool(page, 'Open 2 projects together')).toBeEnabled();
  await page.getByRole('button', { name: 'Move to' }).click();
  await page.getByRole('option', { name: 'ROADS – Roads' }).click();
  await expect(tools(page)).toContainText('Moved 2 projects to CIV / ROADS.');
  // Collapsed or not, the node sums up what lies below it: two projects with the activities A and
  // B make 4.
  await expect(treeRow(page, 'CIV Civil works 4')).toBeVisible();

  await treeRow(page, 'CIV').focus();
  await page.keyboard.press('ArrowLeft');
  await expect(treeRow(page, 'P-2')).toBeHidden();
  await page.keyboard.press('ArrowRight');
  // From CIV the first step down reaches ROADS and the second P-2. Tab then goes into that row's
  // priority field, where 20000 is cut to the upper limit of 10000.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Tab');
  await page.keyboard.type('20000');
  await page.keyboard.press('Enter');
  const priority = page.getByLabel('Strategic priority of P-2');
  await expect(priority).toHaveValue('10000');
  // It stands there before it is stored.
  await expect(tools(page).getByRole('button', { name: 'Import XER…' })).toBeEnabled();

  await page.reload();
  await fromMenu(page, 'Enterprise', 'Projects');
  await expect(treeRow(page, 'CIV')).toBeFocused();
  await expect(priority).toHaveValue('10000');
  // It selects the number, and does not open the project.
  await page.getByLabel('Strategic priority of P-10').dblclick();
  await treeRow(page, 'P-2').focus();
  await page.keyboard.press('Space');
  await page.keyboard.press('Enter');
  await expect(activityRows(page)).toHaveCount(2);
  // One version for each of saving, moving and ranking.
  await expect(p6Status(page)).toContainText('Opened P-2 (version 3).');
});

test('the open project is saved from its row, also once it was deleted, and no failure passes for success', async ({
  page,
}) => {
  await startInP6(page);
  await openProject(page, project('P-1'));
  await showWindow(page, 'Projects');
  const save = page.getByRole('button', { name: 'Open, not saved – save' });
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    // Fails just once: the first write to the projects store puts the original method back before
    // it throws, so the second click on save succeeds. Writes to other stores pass through
    // untouched.
    IDBObjectStore.prototype.put = function (...args) {
      if (this.name !== 'projects') return put.apply(this, args);
      IDBObjectStore.prototype.put = put;
      throw new DOMException('Full', 'QuotaExceededError');
    };
  });
  await save.click();
  await expect(tools(page).getByRole('alert')).toContainText('This browser has no room left.');

  await save.click();
  await expect(tools(page)).toContainText('Saved to the database.');
  await expect(treeRow(page, /P-1 .* Open$/)).toBeVisible();

  const colleague = await openWindow(page);
  await startInP6(colleague);
  // First the window that has the project open deletes it, then the other window deletes the copy
  // that was saved again. Each time the row must still be there for the open project, and saving
  // from it must store the project once more.
  for (const remover of [page, colleague]) {
    await showWindow(remover, 'Projects');
    await click(remover, 'P-1');
    await paneTool(remover, 'Delete').click();
    await expect(remover.getByText('Delete P-1 from the database? This cannot be undone.')).toBeVisible();
    await remover.getByRole('button', { name: 'OK', exact: true }).click();
    await expect(p6Status(remover)).toContainText('Deleted P-1.');
    // The list is read anew.
    await showWindow(page, 'Activities');
    await showWindow(page, 'Projects');
    await save.click();
    await expect(treeRow(page, /P-1 .* Open$/)).toBeVisible();
  }
});

test('a double click opens the project that it began on, also just after a save and while the list changes', async ({
  page,
}) => {
  await startInP6(page);
  for (const code of ['P-1', 'P-2', 'P-3']) await storeProject(page, { ...project(code), eps: ['CIV'] });
  await page.reload();
  await showWindow(page, 'Projects');
  await treeRow(page, 'P-1').dblclick();
  await expect(p6Status(page)).toContainText('Opened P-1 (version 1).');

  await page.keyboard.press('ControlOrMeta+s');
  await expect(p6Status(page)).toContainText('(version 2).');
  await showWindow(page, 'Projects');
  await treeRow(page, 'P-2').waitFor();
  expect(await tree(page).locator('tbody td:first-child').allInnerTexts()).toEqual(['−◆CIV', 'P-1', 'P-2', 'P-3']);
  const { x, y } = (await treeRow(page, 'P-2').boundingBox())!;
  // The first half of the double click falls on P-2 at fixed coordinates. The second half is sent
  // by hand after the tree has gained a row, with the pointer unmoved, so another row may lie
  // under it by then. The project of the first click has to win.
  await page.mouse.click(x + 90, y + 9);
  await page.evaluate(() => {
    localStorage.setItem('vantrel.eps.v1', '[["BUILDINGS"]]');
    window.dispatchEvent(new CustomEvent('vantrel:portfolios', { detail: 'vantrel.eps.v1' }));
  });
  // Waiting for the header, two nodes and three projects makes sure that the list has changed
  // before the second press.
  await expect(tree(page).getByRole('row')).toHaveCount(6);
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await expect(p6Status(page)).toContainText('Opened P-2 (version 1).');

  await showWindow(page, 'Projects');
  await treeRow(page, 'P-3').waitFor();
  const colleague = await openWindow(page);
  await startInP6(colleague);
  await showWindow(colleague, 'Projects');
  await click(colleague, 'P-3');
  await paneTool(colleague, 'Delete').click();
  await colleague.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(treeRow(colleague, 'P-3')).toBeHidden();
  // This window still lists P-3, which the other one has just deleted. Opening it must end in a
  // message and a refreshed list, not in an empty project.
  await treeRow(page, 'P-3').dblclick();
  await expect(tools(page).getByRole('alert')).toHaveText('Project not found');
  await expect(treeRow(page, 'P-3')).toBeHidden();
});
