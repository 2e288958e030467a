/*
 * Takes an organisation through its whole life: building the tree, giving it responsibility for
 * work, rearranging it, merging one element into another and reading it back from a file. The
 * steps of the first test build on each other, each starting from the tree the last one left. The
 * tree is compared as indented text, so order and level are checked together. The second test
 * opens two projects at once, where a responsibility for the whole cannot be stored.
 */
import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, openProject, p6Status, reopenFromFile, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const field = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
const table = (page: Page, name: string) => dialog(page).getByRole('grid', { name, exact: true });
/**
 * Looks among the commands only, so that another button named Undo on the page is not hit.
 */
const undo = (page: Page) => page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Undo' });

test('an organisation is built, made responsible, moved about and merged, and a project file keeps it', async ({
  page,
}) => {
  const element = (name: string) => dialog(page).getByRole('row', { name, exact: true });
  /** The organisation as it is shown, with a dash for each level. */
  const shown = () =>
    table(page, 'Organisation')
      .locator('.tree-cell')
      .evaluateAll((cells) =>
        (cells as HTMLElement[]).map(
          (cell) => '-'.repeat((Number.parseInt(cell.style.paddingLeft, 10) - 6) / 14) + cell.textContent.trim(),
        ),
      );
  // Lists the elements that name the selected one directly. Those that merely inherit it from the
  // project do not appear here.
  const duties = table(page, 'WBS elements it is responsible for').locator('tbody tr');
  const wbs = [{ id: 'w', parentId: null, code: '1', name: 'Piling', seq: 1 }];
  await startInP6(page);
  await openProject(page, exampleProject({ A: { wbsId: 'w' } }, [], { wbs }));

  await test.step('three levels, which are in order while their names are typed', async () => {
    await fromMenu(page, 'Enterprise', 'OBS…');
    // Each Add goes below the element that is selected, and the new one is selected next. So Site
    // comes under Firm and Crew under Site.
    for (const name of ['Firm', 'Site', 'Crew']) {
      await dialogButton(page, 'Add').click();
      await field(page, 'OBS Name').fill(name);
    }
    await element('Firm').click();
    await dialogButton(page, 'Add').click();
    // On the way, the element passes its neighbour.
    await field(page, 'OBS Name').press('ControlOrMeta+a');
    await page.keyboard.type('Z');
    // Levels are read from the indent: 34 pixels less 6, divided by 14, gives the two dashes of
    // Crew. As Z, the new element sorts after Site.
    await expect.poll(shown).toEqual(['Firm', '-Site', '--Crew', '-Z']);
    await page.keyboard.press('Backspace');
    // The name now sorts before Site, so the row moves while it is being typed. The keys must
    // still reach the same field.
    await page.keyboard.type('Office');
    await expect.poll(shown).toEqual(['Firm', '-Office', '-Site', '--Crew']);
  });

  await test.step('one of them answers for the project and for an element of the WBS', async () => {
    await element('Site').click();
    await dialog(page).getByRole('tab', { name: 'Responsibility' }).click();
    await field(page, 'Responsible manager of project EX').check();
    await expect(duties).toHaveCount(0);
    await dialogButton(page, 'Close').click();
    await showWindow(page, 'WBS');
    const manager = page.getByLabel('Responsible Manager of Piling');
    // The brackets mark a manager that is taken over from the project and not set on the element
    // itself.
    await expect(manager.locator('option:checked')).toHaveText('(Site)');
    await manager.focus();
    // Now Site is set on the element directly. Options are indented by two hard spaces for a
    // level, which the label has to match.
    await manager.selectOption({ label: '\u00a0\u00a0Site' });
  });

  await test.step('what is cut is pasted elsewhere, also after the dialog was closed', async () => {
    await fromMenu(page, 'Enterprise', 'OBS…');
    await element('Crew').click();
    await dialogButton(page, 'Cut').click();
    // What was cut has to be remembered beyond the dialog, as the paste happens after it is opened
    // again.
    await dialogButton(page, 'Close').click();
    await fromMenu(page, 'Enterprise', 'OBS…');
    await element('Office').click();
    await dialogButton(page, 'Paste').click();
    await expect.poll(shown).toEqual(['Firm', '-Office', '--Crew', '-Site']);
    // A cut element can be pasted once only.
    await expect(dialogButton(page, 'Paste')).toBeDisabled();
    await element('Crew').click();
    // Move left lifts Crew out of Office to stand beside it, in its place by name.
    await dialogButton(page, 'Move left').click();
    await expect.poll(shown).toEqual(['Firm', '-Crew', '-Office', '-Site']);
    await element('Office').click();
    // Move right puts Office under the neighbour above it, which is Crew.
    await dialogButton(page, 'Move right').click();
    await expect.poll(shown).toEqual(['Firm', '-Crew', '--Office', '-Site']);
  });

  await test.step('a deleted element hands over to one that is named', async () => {
    // The two are the project and the Piling element, both given to Site above.
    const question = page.getByRole('dialog', { name: 'Site is responsible for 2 elements.' });
    const answer = async (name: string) => {
      await dialogButton(page, 'Del. / Merge').click();
      // The parent of the deleted element is suggested.
      await expect(question.getByLabel('Answer')).toHaveValue('Firm');
      await question.getByLabel('Answer').fill(name);
      await question.getByRole('button', { name: 'OK' }).click();
    };
    await element('Site').click();
    // An element cannot hand over to itself, so its own name counts as unknown and nothing is
    // merged.
    await answer('Site');
    await page.getByRole('dialog', { name: 'No OBS named Site.' }).getByRole('button', { name: 'OK' }).click();
    // Spaces around the name are ignored.
    await answer(' Office ');
    await expect.poll(shown).toEqual(['Firm', '-Crew', '--Office']);
    await dialogButton(page, 'Close').click();
    await undo(page).click();
    await expect(p6Status(page)).toContainText('Undid: Merge OBS into Office');
    // Redo brings the merge back, so that the file saved next holds the merged tree.
    await fromMenu(page, 'Edit', 'Redo Merge OBS into Office');
  });

  await reopenFromFile(page);
  await fromMenu(page, 'Enterprise', 'OBS…');
  await expect.poll(shown).toEqual(['Firm', '-Crew', '--Office']);
  await element('Office').click();
  await dialog(page).getByRole('tab', { name: 'Responsibility' }).click();
  await expect(field(page, 'Responsible manager of project EX')).toBeChecked();
  // Office has both duties that Site had, the project and Piling, and they have come through the
  // file.
  await expect(duties).toHaveText(['1Piling']);
});

test('a tick that several open projects have no place for is taken back, and the dialog says why', async ({ page }) => {
  const schedule = exampleProject({ A: {} }, [], { obs: [{ id: 'o', parentId: null, name: 'Firm' }] });
  await startInP6(page);
  // The same project twice, which is why the name below reads "EX + EX".
  await openProject(page, mergeProjects([1, 2].map(() => ({ schedule }))));
  await fromMenu(page, 'Enterprise', 'OBS…');
  await dialog(page).getByRole('tab', { name: 'Responsibility' }).click();
  const isResponsible = field(page, 'Responsible manager of project EX + EX');
  // A plain click, because Playwright's check() fails when the box does not stay ticked, and here
  // the tick is taken back.
  await isResponsible.click();
  await expect(dialog(page).getByRole('alert')).toContainText('Open that project alone');
  await expect(isResponsible).not.toBeChecked();
});
