/*
 * Fills in the tabs of the details pane by keyboard and takes the entries back with undo. A table
 * holds, for each tab, the keys, the values that must result and the undo messages, and a loop
 * turns each entry into a test. The values of the pane are read before the keys and after the last
 * undo, and must be the same both times.
 */
import { expect, type Page, test } from '@playwright/test';
import { bridge, chooseFile } from './files';
import { activityRow, activityRows, fromMenu, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors, stopDate } from './screen';

const details = (page: Page) => page.locator('.p6-lowerbody');
/**
 * Reads what the fields hold in page order, without waiting. Plain text in the pane is left out.
 */
const valuesIn = (page: Page) =>
  details(page)
    .locator('input, select, textarea')
    .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));

/**
 * The imported file has three activities. Waiting for them makes sure that the click meets a
 * finished table.
 */
async function openBridge(page: Page, code: string) {
  await startInP6(page);
  await chooseFile(page, bridge, () => fromMenu(page, 'File', 'Import…'));
  await expect(activityRows(page)).toHaveCount(3);
  await activityRow(page, code).click();
}

test.beforeEach(failOnPageErrors);

interface Filling {
  tab: string;
  /** From the tab on: names of keys, and texts to type. */
  keys: string;
  /** Values that the section then has. */
  makes: string[];
  /** What undo says, step by step. */
  undone: string[];
}

/**
 * Undo messages stand in reverse order of the keys. In General the code is changed first, so the
 * later edits are undone under the name B7 and only the last step speaks of A1010. In Steps, Paint
 * gets no figures from the keys, so 1 and 0 are the weight and percentage of a new step. The field
 * name __proto__ is there because assigning to that key of a plain object sets its prototype
 * instead of storing an entry.
 */
const fillings: Filling[] = [
  {
    tab: 'General',
    keys: 'Tab B7 Tab R Tab Caps',
    makes: ['B7', 'resource-dependent', 'Caps'],
    undone: ['Edit name of B7', 'Edit type of B7', 'Edit code of A1010'],
  },
  {
    tab: 'Status',
    keys: 'Tab 7.5 Tab Tab I Tab 30',
    makes: ['7.5', '7.5', 'in-progress', '30'],
    undone: ['Edit percent complete of A1010', 'Edit status, ', 'Edit original duration hours, '],
  },
  {
    tab: 'Resources',
    // The budget of the foremen; then two crews from the list, of which one goes again.
    keys: 'Tab 48 Tab Tab Tab Tab C Enter C Enter Shift+Tab ArrowDown ArrowDown Enter',
    makes: ['48', '40'],
    undone: ['Remove CREW from A1010', 'Assign CREW to A1010', 'Assign CREW to A1010', 'Edit FOR on A1010'],
  },
  { tab: 'Predecessors', keys: 'Tab Tab Tab Tab Tab a1020 Enter', makes: ['FS'], undone: ['Add relationship'] },
  {
    tab: 'Codes',
    keys: 'Tab N Tab Tab Tab Tab Zone Tab Z1 Enter',
    makes: ['N', 'CITY', 'P1', '', 'Z1'],
    undone: ['Edit code Zone of A1010', 'Edit code Area of A1010'],
  },
  {
    tab: 'Steps',
    keys: 'Tab Enter Weld Tab 3 Tab 50 Tab Tab Enter Paint',
    makes: ['Weld', '3', '50', 'Paint', '1', '0'],
    undone: [
      'Edit name of step 2',
      'Add Step 2 to A1010',
      'Edit % complete of step 1 of A1010',
      'Edit weight of step 1',
      'Edit name of step 1',
      'Add Step 1 to A1010',
    ],
  },
  {
    tab: 'Notebook',
    keys: 'Tab Enter Delays Enter Rain Shift+Tab Shift+Tab Formwork',
    makes: ['Formwork', '', 'Rain'],
    undone: ['Edit notes of A1010', 'Edit Delays of A1010', 'Add notebook topic'],
  },
  {
    tab: 'UDFs',
    // First a field that the project has and the activity lacks.
    keys: 'Tab P7 Tab Tab Tab 45 Tab Enter Shift+Tab 4 Tab Tab Tab Tab Tab Tab Tab Tab __proto__ Tab Red Enter',
    makes: ['P7', '4', 'Red'],
    undone: [
      'Add user field __proto__ of A1010',
      'Edit user field Pours of A1010',
      'Remove user field Order of A1010',
      'Edit user field Order of A1010',
      'Edit user field Permit of A1010',
    ],
  },
];

for (const { tab, keys, makes, undone } of fillings) {
  test(`${tab} is filled in and undone by keyboard alone`, async ({ page }) => {
    await stopDate(page);
    await openBridge(page, 'A1010');
    await page.locator('.p6-tabs .active').focus();
    // The arrow moves on until the wanted tab is active. A name that no tab has would keep this
    // running until the test times out.
    while ((await page.locator('.p6-tabs .active').innerText()) !== tab) await page.keyboard.press('ArrowRight');
    const before = await valuesIn(page);
    for (const key of keys.split(' ')) {
      // Only these keys are pressed, with or without Shift. Anything else is typed as text, and
      // since the string is split at spaces, a text cannot contain one.
      if (/^(Shift\+)?(Tab|Enter|ArrowDown)$/.test(key)) await page.keyboard.press(key);
      else await page.keyboard.type(key);
    }
    // Other fields of the tab may hold further values, and the order does not count here.
    expect(await valuesIn(page)).toEqual(expect.arrayContaining(makes));
    for (const step of undone) {
      await page.keyboard.press('Control+z');
      // The message may go on after the given words, as in "Edit status, ", where one step changed
      // more than one field.
      await expect(p6Status(page)).toContainText(`Undid: ${step}`);
    }
    expect(await valuesIn(page)).toEqual(before);
    // Even when the last step back took the field that had it.
    await expect(page.locator('.p6-lower :focus')).toHaveCount(1);
  });
}
