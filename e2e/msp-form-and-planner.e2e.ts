/*
 * Covers two ways of changing a plan outside the sheet: typing into the form below it, and
 * dragging work between the rows of the planner board. The form test follows one task through
 * refused, accepted, undone and dropped entries, comparing form and sheet after each. The board
 * test builds its own plan and steers the mouse by coordinates measured once at the start, so its
 * later drops depend on the board being scrolled back to where it was then.
 */
import { expect, test } from '@playwright/test';
import { at, exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { openBuildingInMsp, openProjectInMsp, ribbonTab, selected, taskCell, undo } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('the selected task is changed in the form below the sheet', async ({ page }) => {
  const form = page.getByRole('region', { name: 'TASK FORM' });
  const field = (name: string) => form.getByRole('textbox', { name });
  const press = (name: string) => form.getByRole('button', { name, exact: true }).click();
  await openBuildingInMsp(page);
  const details = page.getByRole('checkbox', { name: 'Details' });
  await ribbonTab(page, 'View').click();
  await details.check();
  await expect(form).toContainText('Select a task to see it in the Task Form.');
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  await expect(form.getByRole('grid', { name: 'Resources' })).toContainText('Concrete Gang');
  await expect(form.getByRole('grid', { name: 'Predecessors' })).toContainText('Level 2 Columns');

  await field('Name:').fill('Roof');
  // One bad value holds back the whole form: after Enter the sheet still lists the task as Roof
  // Slab with 15 days, although the new name was fine.
  await field('Duration:').fill('2x');
  await field('Duration:').press('Enter');
  await expect(form.getByRole('alert')).toHaveText('"2x" is not a duration. Use e.g. 5d, 2w or 16h.');
  await expect(taskCell(page, 'Roof Slab', 'Duration')).toHaveText('15 days');
  await field('Duration:').fill('4w');
  await field('Duration:').press('Enter');
  // The calculation that follows leaves alone what is typed next.
  await field('% Complete:').fill('50');
  // This message tells that the calculation is over. By then 4w reads 20 days in the form, while
  // the 50 is still waiting for its Enter.
  await expect(page.locator('.msp-status')).toContainText('Scheduled:');
  await expect(field('Duration:')).toHaveValue('20 days');
  await field('% Complete:').press('Enter');
  await expect(taskCell(page, 'Roof', 'Duration')).toHaveText('20 days');
  // Takes back the percentage alone. The name Roof, accepted with an earlier Enter, is still there
  // when the selection returns to this task.
  await undo(page).click();
  await expect(field('% Complete:')).toHaveValue('0');

  // Never confirmed with Enter, so moving on to the next task throws it away.
  await field('Name:').fill('Dropped');
  await press('Next');
  await expect(selected(page)).toHaveText('External Walls Ground Floor');
  await expect(field('Name:')).toHaveValue('External Walls Ground Floor');
  await page.keyboard.press('Delete');
  await press('Previous');
  await expect(selected(page)).toHaveText('Roof');

  // The row is chosen while the form is hidden. Showing the form takes height from the sheet,
  // which then has to scroll until the selected row is in view in full.
  await details.uncheck();
  await taskCell(page, 'Level 1 Falsework Erect & Strike', 'Task Name').click();
  await details.check();
  await expect(selected(page)).toBeInViewport({ ratio: 1 });
});

test('work is dragged from one to another on the board, also to rows out of view, and from those without anybody', async ({
  page,
}) => {
  const board = page.getByRole('listbox', { name: 'Team Planner' });
  const row = (name: string) => board.getByRole('group', { name, exact: true });
  // Leaves the mouse button down, so that the caller can look at the board in mid-drag and choose
  // when to drop. The moves in between let the board follow the pointer.
  const dragTo = async (from: string, task: string, x: number, y: number) => {
    await row(from).getByRole('option', { name: task }).hover();
    await page.mouse.down();
    await page.mouse.move(x, y, { steps: 3 });
  };
  const dates = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  // Thirty rows do not fit the view, which puts the unassigned tasks out of sight at first.
  // Activity A belongs to Worker 0, and B to nobody.
  const workers = Array.from({ length: 30 }, (_, place) => exampleResource(`W${place}`, { name: `Worker ${place}` }));
  const assignments = [exampleAssignment('A', 'W0', { budgetQty: 40, remainingQty: 40 })];
  await openProjectInMsp(page, exampleProject({ A: dates, B: dates }, [], { resources: workers, assignments }));
  await page.getByRole('button', { name: 'Team Planner' }).first().click();

  // These are places in the window, not in the board's content, so they hold for as long as the
  // board is not scrolled.
  const second = (await row('Worker 2').boundingBox())!;
  const own = (await row('Worker 0').boundingBox())!;
  // Dropping work on the row it came from changes nothing and must leave no step in the history.
  await dragTo('Worker 0', 'Activity A', own.x + 600, own.y + 30);
  await page.mouse.up();
  await expect(undo(page)).toBeDisabled();
  await dragTo('Worker 0', 'Activity A', second.x + 300, second.y + 20);
  await expect(row('Worker 2')).toHaveClass(/target/);
  await page.mouse.up();
  await expect(row('Worker 2').getByRole('option', { selected: true })).toHaveText('Activity A');
  await expect(row('Worker 0').getByRole('option')).toHaveCount(0);
  await expect(page.locator('.msp-status')).toContainText('Task assigned to Worker 2.');
  await page.keyboard.press('Delete');
  await expect(row('Worker 2').getByRole('option')).toHaveCount(1);

  // The selection passes the workers without work and lands on the unassigned row, which has to
  // scroll into view with it.
  await board.press('ArrowDown');
  await expect(row('Unassigned Tasks').getByRole('option', { selected: true })).toHaveText('Activity B');
  await expect(row('Unassigned Tasks')).toBeInViewport();
  // Held over the upper edge, it brings the first rows back.
  await dragTo('Unassigned Tasks', 'Activity B', second.x + 300, own.y - 20);
  await expect(row('Worker 0')).toBeInViewport({ ratio: 1 });
  // The first row may still lie behind the months by then.
  await page.mouse.move(second.x + 300, second.y - 40);
  // The pointer is now 40 pixels above the former top of Worker 2, which is inside the row of
  // Worker 1.
  await page.mouse.up();
  await expect(row('Worker 1').getByRole('option')).toHaveText('Activity B');
  await undo(page).click();
  await expect(page.locator('.msp-status')).toContainText('Undid: Assign to Worker 1');
  await expect(row('Worker 1').getByRole('option')).toHaveCount(0);
});
