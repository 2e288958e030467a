/*
 * Edits the enterprise project structure in its dialog and follows two stored projects through the
 * changes. The steps build on each other: the nodes, names and manager left by one are the
 * starting point of the next. The tree is compared as short text lines that give depth, id, name
 * and number of projects. The last step saves the open project and reloads, to show that the edits
 * were stored.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, p6Status, startInP6, storeProject } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const field = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
const open = (page: Page) => fromMenu(page, 'Enterprise', 'Enterprise Project Structure…');

test('nodes are added, named and moved, their projects go with them, and the open one saves on', async ({ page }) => {
  const node = (name: string) => dialog(page).getByRole('row', { name, exact: true });
  /** The nodes with their names and projects, and a dash for each level. */
  const shown = () =>
    dialog(page)
      .locator('tbody tr[data-i]')
      .evaluateAll((rows) =>
        (rows as HTMLTableRowElement[]).map((row) => {
          // The first three cells hold the id, the name and the project count; the icon before the
          // id is removed below.
          const [id, name, projects] = [...row.cells].map((cell) => cell.textContent.trim());
          const indent = Number.parseInt(row.querySelector<HTMLElement>('.tree-cell')!.style.paddingLeft, 10);
          // The level is read from the padding, which is 6 pixels plus 14 for each level. A
          // padding of 20 gives (20 - 6) / 14 = 1, hence one dash.
          return `${'-'.repeat((indent - 6) / 14)}${id.replace('◆ ', '')} ${name} ${projects}`;
        }),
      );
  const manager = dialog(page).getByRole('combobox', { name: 'Responsible Manager' });
  // The manager to be chosen later comes with the second project, as the first has no such entry.
  const obs = [{ id: 'ann', parentId: null, name: 'Ann', seq: 1 }];
  await startInP6(page);
  await storeProject(page, exampleProject({ A: {} }, [], { projectId: 'r', projectCode: 'RAIL', eps: ['CIV'] }));
  await storeProject(page, exampleProject({ A: {} }, [], { projectId: 'o', projectCode: 'ROAD', eps: ['CIV'], obs }));

  await test.step('a node is named by typing, and the button that ends the typing is pressed', async () => {
    await open(page);
    // The list is read at once without waiting, so it is polled until it matches. The node CIV
    // comes from the projects that name it.
    await expect.poll(shown).toEqual(['CIV CIV 2']);
    await dialogButton(page, 'Add').click();
    await expect(field(page, 'EPS ID')).toBeFocused();
    await page.keyboard.type('BUILD');
    await page.keyboard.press('Tab');
    await page.keyboard.type('Building');
    // This click also ends the typing: the name Building must be taken over before the new node
    // appears below BUILD.
    await dialogButton(page, 'Add').click();
    await expect.poll(shown).toEqual(['BUILD Building 0', '-EPS1 New EPS 0', 'CIV CIV 2']);
    // The node just added is the selected one, so Delete removes it and leaves BUILD.
    await dialogButton(page, 'Delete').click();
    await expect.poll(shown).toEqual(['BUILD Building 0', 'CIV CIV 2']);
  });

  await test.step('projects move with their node, which keeps the focus and its manager through a new name', async () => {
    await node('CIV CIV 2').click();
    // Moving right puts the node under the one above it. BUILD then counts 2 projects, since those
    // of its child are included.
    await dialogButton(page, 'Move right').click();
    await expect.poll(shown).toEqual(['BUILD Building 2', '-CIV CIV 2']);
    await manager.selectOption('Ann');
    await field(page, 'EPS Name').fill('Civil works');
    await page.keyboard.press('Enter');
    await expect.poll(shown).toEqual(['BUILD Building 2', '-CIV Civil works 2']);
    // A new name redraws the list, yet the field has to keep the focus and the node its manager.
    await expect(field(page, 'EPS Name')).toBeFocused();
    await expect(manager).toHaveValue('Ann');
  });

  await test.step('a refusal leaves what was typed', async () => {
    await dialogButton(page, 'Delete').click();
    await expect(dialog(page).getByRole('alert')).toHaveText(
      'CIV holds 2 projects. Move them to another EPS first (Projects window › Move to).',
    );
    // A single space counts as empty. It stays in the field after the refusal, so the user can
    // correct it.
    await field(page, 'EPS ID').fill(' ');
    await field(page, 'EPS ID').press('Enter');
    await expect(dialog(page).getByRole('alert')).toHaveText('The EPS ID cannot be empty.');
    await expect(field(page, 'EPS ID')).toHaveValue(' ');
    await page.keyboard.press('Escape');
  });

  await test.step('the open project is saved as the next version, and all is there after a restart', async () => {
    await page.keyboard.press('Control+s');
    // ROAD was stored last and is the open project. It has to keep up with its stored copy through
    // the dialog's changes for this save to become the next version.
    await expect(p6Status(page)).toContainText('Saved ROAD to This browser (version 4).');
    await page.reload();
    await open(page);
    await expect.poll(shown).toEqual(['BUILD Building 2', '-CIV Civil works 2']);
    await node('CIV Civil works 2').click();
    await expect(manager).toHaveValue('Ann');
  });
});
