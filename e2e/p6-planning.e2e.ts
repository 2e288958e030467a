/*
 * Plays a planner's working day twice, once with the mouse and once with the keyboard. Both runs
 * share the same steps, and a hand object chosen by the loop carries out menus, presses, cell
 * edits and bar moves in its own way. The steps depend on each other: the imported rows are noted
 * before anything is added, and undo has to lead back to just these. Results are mostly read from
 * the status line, which also tells a step that the one before has finished. The last step reloads
 * the page to see that a saved layout outlives it.
 */
import { expect, type Page, test } from '@playwright/test';
import { bridge, chooseFile } from './files';
import { keyboardOn, mouseOn } from './hands';
import { activityRow, activityRows, dialogButton, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

/** The Activity IDs that ten activities get after A1010, as A1020 is taken. */
const added = Array.from({ length: 10 }, (_, n) => `A${1030 + 10 * n}`);
/**
 * Places of the cells within a row, counted from 0 as nth() does.
 */
const column = { name: 1, duration: 2, start: 5, finish: 6 };

const cell = (page: Page, code: string, place: number) => activityRow(page, code).locator('.p6t-td').nth(place);
const bands = (page: Page) => page.locator('.p6t-row.band');

// The paste step writes to the clipboard from within the page, which the browser allows only with
// this permission.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });
test.beforeEach(failOnPageErrors);

for (const [means, handOn] of [
  ['mouse', mouseOn],
  ['keyboard', keyboardOn],
] as const) {
  test(`a planner works through a day by ${means} alone`, async ({ page }) => {
    // Some hundred steps, which a busy machine takes slowly.
    test.setTimeout(300_000);
    const hand = handOn(page);
    const status = p6Status(page);
    const filter = page.locator('.p6-layoutbar select');
    const schedule = async () => {
      await hand.menu('Project', 'Schedule…');
      await hand.press(dialogButton(page, 'Schedule'));
      await expect(status).toContainText('Scheduled: finish');
    };
    // Init scripts run at each load, so also after the reload in the last step. The ??= sets the
    // day scale only where nothing is stored yet, and so leaves alone what the page has stored
    // since.
    await page.addInitScript(() => {
      localStorage['vantrel.p6.layout.v1'] ??= JSON.stringify({ timescale: 'day' });
    });
    await startInP6(page);

    await test.step('import', async () => {
      await chooseFile(page, bridge, () => hand.menu('File', 'Import…'));
      await expect(activityRows(page)).toHaveCount(3);
      await schedule();
    });

    await test.step('group by a code, and filter to critical', async () => {
      await hand.menu('View', 'Group and Sort…');
      await hand.choose(page.getByLabel('Group by level 1'), 'Activity Code: Phase');
      await hand.press(dialogButton(page, 'OK'));
      await expect(bands(page)).toContainText(['P1', '(none)']);
      await hand.choose(filter, 'Critical');
      await expect(activityRows(page)).toContainText(['Pour pile caps']);
      await expect(page.locator('.p6t-count')).toHaveText('1 of 3 activities');
      await hand.choose(filter, 'All Activities');
    });
    // Taken after the filter is back on All Activities, so that it holds all three rows for the
    // comparison after undo.
    const imported = await activityRows(page).allInnerTexts();

    await test.step('add ten activities and link them', async () => {
      await hand.goToCell('A1010', column.name);
      for (const code of added) {
        await hand.edit('Add', 'Insert');
        // Typing goes to whatever has the focus, so the name field of the new row must have it
        // first.
        await expect(page.getByLabel(`Activity Name of ${code}`)).toBeFocused();
        await page.keyboard.type(`Pier ${added.indexOf(code) + 1}`);
        await hand.leaveCell();
      }
      // Each follows the one before already; they are parted first, so that linking has something to do.
      await hand.selectRows(added[0], 10);
      await hand.menu('Edit', 'Unlink Activities');
      await expect(status).toContainText('Removed 9 relationships.');
      await hand.edit('Link Activities', 'Control+l');
      await expect(status).toContainText('Linked 10 activities FS in table order (9 new).');
    });

    await test.step('type durations, and paste five from a spreadsheet', async () => {
      for (const code of added.slice(0, 5)) {
        await hand.openCell(code, column.duration);
        await page.keyboard.type('2');
        await hand.leaveCell();
      }
      // Five values, each ended by a line break as spreadsheets do. The last break must not count
      // as a sixth cell, which the status text checks.
      await page.evaluate(() => navigator.clipboard.writeText('1\r\n3\r\n1\r\n3\r\n2\r\n'));
      await hand.goToCell(added[5], column.duration);
      await hand.edit('Paste Cells', 'Control+v');
      await expect(status).toContainText('Pasted 5 cells into 5 activities.');
      await schedule();
      // Twenty working days from Monday 23 March, with a holiday on 3 April and a short working Saturday on the 18th.
      await expect(cell(page, added[0], column.start)).toHaveText('23-Mar-26');
      await expect(cell(page, added[9], column.finish)).toHaveText('20-Apr-26');
    });

    await test.step('move a bar and schedule', async () => {
      await hand.moveBar(added[0]);
      await expect(status).toContainText(`${added[0]} moved to 25-Mar-26`);
      await schedule();
      // The first bar went from 23 to 25 March, two working days, and the links push the end of
      // the chain by as much, from 20 to 22 April.
      await expect(cell(page, added[9], column.finish)).toHaveText('22-Apr-26');
    });

    await test.step('undo all of it', async () => {
      const undo = page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Undo' });
      // The number of undo steps is not counted. Undo is repeated until the status names the first
      // added activity, which leaves the import itself in place.
      while (!(await status.innerText()).includes(`Undid: Add ${added[0]}`)) {
        await (means === 'mouse' ? undo.click() : page.keyboard.press('Control+z'));
      }
      // The noted texts came from allInnerTexts, so the comparison must use inner text as well.
      await expect(activityRows(page)).toHaveText(imported, { useInnerText: true });
    });

    await test.step('save a layout and open it again', async () => {
      await hand.menu('View', 'Layout: Save As…');
      await page.keyboard.type('By phase');
      await hand.press(page.getByRole('button', { name: 'Save', exact: true }));
      // Another layout is opened first, so that the bands seen at the end can only come from
      // opening the saved one.
      await hand.press(page.getByRole('button', { name: 'Open Classic Schedule Layout' }));
      await expect(bands(page)).toContainText(['Foundations']);

      await page.reload();
      await chooseFile(page, bridge, () => hand.menu('File', 'Import…'));
      await expect(activityRows(page)).toHaveCount(3);
      await hand.menu('View', 'Layout: Open…');
      await hand.press(page.getByRole('button', { name: 'Open By phase' }));
      await expect(page.locator('.p6-layoutbtn')).toContainText('Layout: By phase');
      await expect(bands(page)).toContainText(['P1', '(none)']);
    });
  });
}
