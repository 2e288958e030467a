/*
 * Drives the dialogs for activity, project and resource codes and checks that renaming a code
 * carries along what refers to it, such as the resources, the project, a filter, a band or a
 * column. Code values stand in input fields, so they are read from the fields, while the text of a
 * row in the project and resource dialogs holds just its number of uses. Those reads happen once
 * and do not retry, so a change must have settled when they run. Steps within a test build on each
 * other: the first one assigns the Z12 that an earlier step has made.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { activityRow, dialogButton, fromMenu, openBuilding, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors, pressKeys } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
/**
 * Exact names matter here, since labels such as "Code value" and "Code value (empty removes it)"
 * contain one another.
 */
const field = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
const choice = (page: Page, name: string) => dialog(page).getByRole('combobox', { name, exact: true });
/**
 * Reads the properties of the inputs, because typed text is no part of an element's text content.
 * The search within the grid leaves out the field for a new value.
 */
const shownValues = (page: Page) =>
  dialog(page)
    .getByRole('grid')
    .getByLabel('Code value')
    .evaluateAll((fields) => fields.map((input) => (input as HTMLInputElement).value));

test('a code type is made, given to activities, and groups the table', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Enterprise', 'Activity Codes…');
  await field(page, 'New code type').fill('Sector');
  await page.keyboard.press('Enter');
  await expect(field(page, 'Code type name')).toHaveValue('Sector');
  await dialog(page).getByPlaceholder('Code value').focus();
  for (const value of ['Z10', 'Z9', 'Z11']) {
    await page.keyboard.type(value);
    await page.keyboard.press('Enter');
  }
  // Numbers inside the values are compared as numbers: Z9 comes before Z10, although plain text
  // order would put it last.
  expect(await shownValues(page)).toEqual(['Z9', 'Z10', 'Z11']);

  await test.step('a value keeps the focus when its new name moves it, and no two are alike', async () => {
    await dialog(page).getByRole('grid').getByLabel('Code value').first().focus();
    await page.keyboard.press('Control+A');
    // Z10 is taken already, so Tab must leave the first row as Z9.
    await page.keyboard.type('Z10');
    await page.keyboard.press('Tab');
    expect(await shownValues(page)).toEqual(['Z9', 'Z10', 'Z11']);
    // Going back with Shift+Tab selects the whole text of the field, so the next keys replace Z9.
    await page.keyboard.press('Shift+Tab');
    await page.keyboard.type('Z12');
    await page.keyboard.press('Tab');
    // Z12 has moved from the first row to the last. These keys land in its description only if the
    // focus went along with the row.
    await page.keyboard.type('Roof');
    expect(await shownValues(page)).toEqual(['Z10', 'Z11', 'Z12']);
    await expect(field(page, 'Description of Z12')).toHaveValue('Roof');
  });

  await test.step('Enter goes to the cell below, also from the field after a new name', async () => {
    // The focus starts in the description of Z12. Home and ArrowUp lead to the name Z11 above it,
    // which becomes Z8 and sorts to the top, so that the cell below its description is the one of
    // Z10.
    await pressKeys(page, 'Escape', 'Home', 'ArrowUp');
    await page.keyboard.type('Z8');
    await pressKeys(page, 'Tab', 'Enter', 'Enter');
    await expect(field(page, 'Description of Z10')).toBeFocused();
  });

  await test.step('a new name is taken when another type is chosen', async () => {
    await field(page, 'New code type').fill('Crew');
    await page.keyboard.press('Enter');
    // Neither Enter nor Tab follows, so the click on the other type is what must store the name.
    await field(page, 'Code type name').fill('Team');
    await dialog(page).getByRole('option', { name: 'Sector' }).click();
    await expect(field(page, 'Code type name')).toHaveValue('Sector');
    await expect(dialog(page).getByRole('option')).toContainText(['Sector', 'Team']);
  });
  await dialogButton(page, 'Close').click();

  await activityRow(page, 'SW-100').click();
  await activityRow(page, 'SW-110').click({ modifiers: ['Control'] });
  await fromMenu(page, 'Edit', 'Assign Activity Codes…');
  await expect(dialog(page)).toHaveAccessibleName('Assign Activity Codes – 2 activities');
  await field(page, 'Activity Code type').fill('Sector');
  await field(page, 'Code value (empty removes it)').fill('Z12');
  await page.keyboard.press('Enter');
  await expect(dialog(page)).toBeHidden();

  await fromMenu(page, 'View', 'Group and Sort…');
  await field(page, 'Group by level 1').selectOption('Activity Code: Sector');
  await dialogButton(page, 'OK').click();
  const bands = page.locator('.p6t-row.band');
  // A list given to toContainText allows further bands between or after these two.
  await expect(bands).toContainText(['Z12', '(none)']);
  await fromMenu(page, 'Edit', /^Undo/);
  await expect(p6Status(page)).toContainText('Undid: Assign code Sector');
  // Only the codes are undone, not the grouping: with no activity left in Z12 the band for those
  // without a code remains alone.
  await expect(bands).toHaveCount(1);
});

test('an own type leaves the shared one of its name alone, and damaged entries do no harm', async ({ page }) => {
  const area = { name: 'Area', scope: 'global', values: [{ value: 'North' }] };
  await page.addInitScript(
    (types) => {
      // The script runs again with each load of the page. Filling the entry only when it is absent
      // keeps a reload from overwriting what the app has stored.
      localStorage['vantrel.activitycodes.v1'] ??= JSON.stringify(types);
    },
    [area, { name: 'Damaged' }, null],
  );
  const stored = () => page.evaluate(() => JSON.parse(localStorage['vantrel.activitycodes.v1']));
  await openBuilding(page);
  await activityRow(page, 'SW-100').click();
  await fromMenu(page, 'Enterprise', 'Activity Codes…');
  await dialog(page).getByRole('radio', { name: 'Global' }).check();
  await expect(field(page, 'Code type name')).toHaveValue('Area');
  await field(page, 'Description of North').fill('Gate 1');
  // The read does not wait, so the description must be stored as it is typed. The entry without
  // values and the null are gone after this first write.
  expect(await stored()).toEqual([{ ...area, values: [{ value: 'North', description: 'Gate 1' }] }]);

  // With the scope of the project the type leaves the shared store, which stays behind as an empty
  // list.
  await choice(page, 'Scope').selectOption('Project');
  await expect(dialog(page)).toContainText('No global activity codes yet.');
  expect(await stored()).toEqual([]);
});

test('project codes are kept without a project, and whoever has a code follows its new name', async ({ page }) => {
  // Names are asked for in a small prompt of their own; the helper fills it and confirms with
  // Enter.
  const answer = async (text: string) => {
    await page.getByLabel('Answer').fill(text);
    await page.keyboard.press('Enter');
  };
  // The first row is the header, so nth(1) is the first value.
  const rows = dialog(page).getByRole('grid').getByRole('row');
  const values = () =>
    dialog(page)
      .getByLabel(/^Code Value \d/)
      .evaluateAll((fields) => fields.map((input) => (input as HTMLInputElement).value));
  await startInP6(page);
  await page.keyboard.press('Escape');
  await fromMenu(page, 'Enterprise', 'Project Codes…');
  await dialog(page).getByRole('button', { name: 'New code type…' }).click();
  await answer('Region');
  // Two clicks make V1 and V2, named by the dialog itself.
  await dialogButton(page, 'Add').click();
  await dialogButton(page, 'Add').click();
  await field(page, 'Description of V2').fill('South');
  // There is one such button for the whole list. It acts on V2, whose description was edited last,
  // and gives the order V2, V1.
  await dialog(page).getByTitle('Move up').click();
  await dialogButton(page, 'Close').click();

  const trade = { name: 'Trade', values: [{ value: 'OPS' }, { value: 'CONST' }] };
  const resources = ['A', 'B'].map((id) => exampleResource(id, { codes: { Trade: 'CONST' } }));
  const projectCodes = { Region: 'V2' };
  await openProject(page, exampleProject({ Dig: {} }, [], { resources, resourceCodeTypes: [trade], projectCodes }));
  await fromMenu(page, 'Enterprise', 'Project Codes…');
  // These values were made before a project was open, and they must meet the project that refers
  // to V2.
  expect(await values()).toEqual(['V2', 'V1']);
  await expect(field(page, 'Description of V2')).toHaveValue('South');
  await field(page, 'Code Value 1').fill('S');
  await dialog(page).getByRole('button', { name: 'Rename…' }).click();
  await answer('Area');
  await expect(choice(page, 'Select code')).toHaveValue('Area');
  // The use count is still 1 after the value became S and the code became Area, so the project
  // followed both names.
  await expect(rows.nth(1)).toHaveText('1');
  await dialogButton(page, 'Close').click();

  await fromMenu(page, 'Enterprise', 'Resource Codes…');
  await field(page, 'Code Value 2').focus();
  await page.keyboard.press('Control+A');
  // OPS exists already. The name is refused and CONST returns, since two values of one name could
  // not be told apart by the resources that carry them.
  await page.keyboard.type('OPS');
  await page.keyboard.press('Tab');
  expect(await values()).toEqual(['OPS', 'CONST']);
  await field(page, 'Code Value 2').fill('SITE');
  await page.keyboard.press('Tab');
  await expect(field(page, 'Description of SITE')).toBeFocused();
  // Both resources had CONST and now count for SITE; OPS has none.
  await expect(rows).toHaveText(['Code ValueDescriptionColourUsed', '0', '2']);
  await dialogButton(page, 'Close').click();
  await fromMenu(page, 'Edit', /^Undo/);
  await fromMenu(page, 'Enterprise', 'Resource Codes…');
  // One undo brings back the name CONST together with its two resources.
  expect(await values()).toEqual(['OPS', 'CONST']);
  await expect(rows.nth(2)).toHaveText('2');
});

test('a code type with a new name keeps its filter, its bands and its column, which is not offered twice', async ({
  page,
}) => {
  await startInP6(page);
  // The name of the parameter becomes the key in codes, and thus the name of the code type.
  // Renaming it would change the test data.
  const codes = (Area: string) => ({ codes: { Area } });
  await openProject(page, exampleProject({ Dig: codes('SITE'), Pour: codes('SITE'), Draw: codes('OFFICE') }));
  const column = (name: string) => page.getByRole('columnheader', { name });
  // Leaves the dialog open with the search applied; the caller closes it with OK or Cancel.
  const searchColumns = async (name: string) => {
    await fromMenu(page, 'View', 'Columns…');
    await dialog(page).getByRole('searchbox').fill(name);
  };
  await searchColumns('Area');
  await dialog(page).getByText('Area', { exact: true }).dblclick();
  await dialogButton(page, 'OK').click();
  await column('Area').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Group by Area' }).click();
  await fromMenu(page, 'View', 'Filters…');
  await dialogButton(page, 'New...').click();
  await page.keyboard.type('Site');
  await field(page, 'Parameter 1').selectOption('Area');
  await field(page, 'Operator 1').selectOption('equals');
  await field(page, 'Value 1').fill('SITE');
  await dialogButton(page, 'OK').click();
  await page.getByRole('checkbox', { name: 'Select Site' }).check();
  await dialogButton(page, 'OK').click();
  const rows = page.getByRole('treegrid', { name: 'Activities' }).locator('.p6t-body > *');
  // One band and two activities: the filter drops Draw, whose code is OFFICE. The band is matched
  // by its end, so the name of the code type before the value is free to change.
  const shown = [/SITE$/, /^Dig/, /^Pour/];
  await expect(rows).toHaveText(shown);

  await fromMenu(page, 'Enterprise', 'Activity Codes…');
  await field(page, 'Code type name').fill('Zone');
  await page.keyboard.press('Tab');
  await dialogButton(page, 'Close').click();
  await expect(column('Zone')).toBeVisible();
  // The same three rows prove that both the filter and the grouping know the type as Zone. A
  // filter still asking for Area would no longer find Dig and Pour by it.
  await expect(rows).toHaveText(shown);
  await searchColumns('Zone');
  await expect(dialog(page).getByText('Zone', { exact: true })).toHaveCount(1);
  await dialogButton(page, 'Cancel').click();

  await page.keyboard.press('Control+Z');
  await expect(column('Area')).toBeVisible();
  await expect(rows).toHaveText(shown);
  // After the redo the column is hidden through its own menu, which works only if the view also
  // holds it under the new name.
  await page.keyboard.press('Control+Y');
  await column('Zone').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Hide Zone' }).click();
  await expect(column('Zone')).toHaveCount(0);
});
