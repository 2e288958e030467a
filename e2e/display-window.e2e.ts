/*
 * Drives two browser windows side by side: the main one, which opens the sample building, and a
 * second one whose address names a single view of the same project. The display window opens
 * nothing itself, and gets its content once the main window has a project. The tests act in one
 * window and then wait for the result in the other, so many expectations also keep the steps in
 * order. They cover edits that cross while a cell or a bar is in use, a change of view and a
 * reload, the keys that a view answers, and a dashboard that both windows change.
 */
import { expect, type Page, test } from '@playwright/test';
import { type DisplayViewId, displayViews } from '../src/state/display-views';
import { activityRow, activityRows, dialogButton, openBuilding, p6Status } from './p6-screen';
import { openReports } from './reports-screen';
import { failOnPageErrors, openWindow } from './screen';

test.beforeEach(failOnPageErrors);

async function openDisplay(page: Page, view: string): Promise<Page> {
  const display = await openWindow(page);
  // The hook above gets the page of the test and not this second window, which is therefore
  // registered here, before `goto`, so that its first load is covered too.
  failOnPageErrors({ page: display });
  await display.goto(`/#display=${view}&id=one`);
  return display;
}

const choiceOfView = (display: Page) => display.getByRole('combobox', { name: 'Change what this window shows' });
/**
 * Found by its place and not by its label. The same locator serves the details in the main window
 * and the details view of a display.
 */
const nameField = (page: Page) => page.locator('.details label.span2 input').first();

test('a display window waits for a project, and edits in it and in the main window do not disturb each other', async ({
  page,
}) => {
  // Opened before there is a project, so that the waiting state can be seen. Opening the building
  // afterwards has to fill this window without a reload.
  const display = await openDisplay(page, 'activities');
  await expect(display.getByText('Waiting for the main Vantrel window…')).toBeVisible();
  await expect(p6Status(display)).toContainText('waiting for the main window');
  await expect(display).toHaveTitle('Activities (table + Gantt) · Vantrel 4D');
  await openBuilding(page);
  await expect(p6Status(display)).toContainText('synced with the main window');
  await expect(display).toHaveTitle('Activities (table + Gantt) – DEMO-RC · Vantrel 4D');

  // A name is half typed when another activity is selected and renamed over there.
  await activityRow(display, 'EN-400').locator('.p6t-td').nth(1).dblclick();
  // No Enter follows, so the cell stays in edit with `Outer ` in it. The word typed further down
  // completes the name only if the editor, its text and its focus outlive the changes that arrive
  // in between.
  await display.keyboard.type('Outer ');
  await activityRow(page, 'ST-310').locator('.p6t-td').first().click();
  await nameField(page).fill('Roof');
  // Waits until the other window's change has been drawn here. Without this the rest of the name
  // could be typed before the change arrives, and the two edits would not overlap.
  await expect(activityRow(display, 'ST-310')).toContainText('Roof');
  await display.keyboard.type('walls');
  await display.keyboard.press('Enter');
  await expect(activityRow(page, 'EN-400')).toContainText('Outer walls');

  // Its bar is on its way when it is renamed.
  const bar = display.locator('.p6g-row[data-code="EN-400"] .p6g-bar.remaining');
  const { x, y, width, height } = (await bar.boundingBox())!;
  await display.mouse.move(x + width / 2, y + height / 2);
  await display.mouse.down();
  await display.mouse.move(x + width / 2 + 40, y + height / 2, { steps: 3 });
  // The mouse button is still down in the display window. ST-310 was the last row clicked in the
  // main window, yet its name field must hold EN-400 by now, so the selection has followed the
  // display.
  await nameField(page).fill('Painted walls');
  await expect(activityRow(display, 'EN-400')).toContainText('Painted walls');
  await display.mouse.up();
  await expect(p6Status(display)).toContainText('EN-400 moved to');
  // Dropping the bar writes new dates. It must not write back the name that the activity had when
  // the drag began.
  await expect(activityRow(display, 'EN-400')).toContainText('Painted walls');
  // Compares the text of the whole row, so the moved dates have to agree in both windows as well
  // as the name.
  await expect(activityRow(page, 'EN-400')).toHaveText((await activityRow(display, 'EN-400').textContent())!);
});

test('every view is drawn, and the one that was chosen last comes back when the window is loaded again', async ({
  page,
}) => {
  await openBuilding(page);
  await activityRow(page, 'ST-210').click();
  const display = await openDisplay(page, 'table');
  const body = display.locator('.display-body');
  // Keyed by `DisplayViewId`, so a new id fails the type check until it has a selector here. The
  // selectors tell similar views apart: `activities` needs a table pane and a Gantt pane with one
  // element between them, while `table` needs a pane with no sibling of its tag.
  const contents: Record<DisplayViewId, string> = {
    activities: '.p6t-pane + * + .p6g-pane',
    table: '.p6t-pane:only-of-type',
    gantt: '.p6g-label:text("Level 1 Slab")',
    progress: '.p6t-head :text("Actual Start")',
    details: '.display-details section:nth-of-type(10)',
    network: '[aria-label="Activity Network"] :text("14 activities")',
    trace: ':text("Levels each side")',
    resourceUsage: ':text("Formwork Carpenters")',
    activityUsage: ':text("Level 1 Slab")',
    resourceProfile: '.chart.fitted',
    earnedValue: '.chart.fitted',
    dashboard: '.reports',
    wbs: 'input[value="Superstructure"]',
    assignments: ':text("24 assignments")',
    issues: ':text("No issues yet")',
    risks: ':text("No risks yet")',
  };
  // Focused once, before the loop. The check after each change then shows that drawing another
  // view does not take the focus from the list, so the views can be walked through by keyboard.
  await choiceOfView(display).focus();
  for (const { id } of displayViews) {
    await choiceOfView(display).selectOption(id);
    await expect(body.locator(contents[id]).first(), id).toBeVisible();
    await expect(choiceOfView(display), id).toBeFocused();
  }

  await choiceOfView(display).selectOption('gantt');
  await display.reload();
  // The window was opened with `table` in its address. The relationship lines show that the Gantt
  // chart itself is drawn after the reload, and not just named in the list.
  await expect(display.locator('.p6g-rels')).toBeVisible();
  await expect(choiceOfView(display)).toHaveValue('gantt');
});

test('the keys of a display window work where their use is in sight, and leave the rest to the main window', async ({
  page,
}) => {
  await openBuilding(page);
  const display = await openDisplay(page, 'details');
  await activityRow(page, 'EN-400').click();

  await nameField(display).fill('Outer walls');
  await display.keyboard.press('F9');
  await expect(p6Status(display)).toContainText(/^.*Scheduled: finish \S+, \d+ critical activities\.$/);
  await display.keyboard.press('Control+s');
  await expect(p6Status(display)).toContainText('Open and save projects in the main window.');

  // What a field writes at once is undone at once. What others have done since is left to the main window.
  await nameField(display).press('Control+z');
  // One undo restores the name from before `fill`, although F9 and Control+s were pressed in
  // between.
  await expect(nameField(display)).toHaveValue('External Walls Ground Floor');
  await nameField(display).fill('Outer walls');
  await nameField(page).fill('Outer walls, painted');
  // The main window's edit must have arrived before the next undo. Otherwise the display's own
  // edit would still be the latest, and would be undone instead of refused.
  await expect(nameField(display)).toHaveValue('Outer walls, painted');
  await nameField(display).press('Control+z');
  await expect(p6Status(display)).toContainText('Undo earlier edits in the main window.');

  // The selection is not in sight here.
  await choiceOfView(display).selectOption('issues');
  await display.locator('.display-body').click();
  await display.keyboard.press('Delete');
  await expect(display.getByRole('dialog')).toHaveCount(0);

  await choiceOfView(display).selectOption('table');
  await activityRow(display, 'EN-400').click();
  await display.keyboard.press('Delete');
  await display.keyboard.press('Enter');
  await expect(activityRows(page)).toHaveCount(13);
  // The deletion was made in this window and is the latest edit, so undo is allowed here, unlike
  // above. The sample has 14 activities: 13 are left after the deletion, and EN-400 returns with
  // its last name.
  await display.keyboard.press('Control+z');
  await expect(activityRow(page, 'EN-400')).toContainText('Outer walls');

  // What is cut in one window can be moved in another, where the model still knows it.
  const moved = page.locator(`#${await activityRow(page, 'EN-410').getAttribute('id')}`);
  await activityRow(page, 'EN-410').click();
  await page.keyboard.press('Control+x');
  await expect(activityRow(display, 'EN-410')).toHaveCount(0);
  await activityRow(display, 'ST-300').click();
  await display.keyboard.press('Control+v');
  // Looked up by the element id that was read before the cut. A pasted row with another id would
  // not be found, whatever its code or name.
  await expect(moved).toBeVisible();

  // Its dialogs have no help, which belongs to the main window.
  await activityRow(display, 'EN-400').click({ button: 'right' });
  await display.getByRole('menuitem', { name: 'Columns…' }).click();
  // Awaited first, so that the absence of Help is judged on a dialog that has been drawn.
  await expect(dialogButton(display, 'OK')).toBeVisible();
  await expect(dialogButton(display, 'Help')).toHaveCount(0);
});

test('a dashboard on another monitor and the reports of the main window stay the same', async ({ page }) => {
  await openBuilding(page);
  const display = await openDisplay(page, 'dashboard');
  await display.getByRole('button', { name: 'Planning dashboard' }).click();
  await expect(display.locator('.widget').first()).toBeVisible();
  // Taken from the page, so the test holds for any number of widgets in the template.
  const count = await display.locator('.widget').count();
  await openReports(page);
  await expect(page.locator('.widget')).toHaveCount(count);

  await display.locator('.widget').first().click();
  await display.keyboard.press('Delete');
  await expect(page.locator('.widget')).toHaveCount(count - 1);
  await page.getByRole('button', { name: 'Customise' }).click();
  await page.getByRole('textbox', { name: 'Dashboard name' }).fill('On the wall');
  await expect(display.getByRole('textbox', { name: 'Dashboard name' })).toHaveValue('On the wall');
  // The new name came from the other window. Taking it over must not bring back the widget that
  // was deleted here.
  await expect(display.locator('.widget')).toHaveCount(count - 1);
});
