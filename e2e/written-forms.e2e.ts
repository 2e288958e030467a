import { expect, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { field, message, sheet, taskCell, turnTo } from './msp-screen';
import { activityRow, openProject, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors, press } from './screen';

test.use({ locale: 'de-DE' });
test.beforeEach(failOnPageErrors);

const project = exampleProject({ A: { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') } }, [], {
  wbs: [{ id: 'w', code: '1', name: 'Hall', parentId: null, seq: 1, originalBudget: 12_500 }],
});

async function typeInto(page: Page, text: string): Promise<void> {
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
}

test('a date and a figure mean the same wherever they are typed, in any language of the browser', async ({ page }) => {
  await page.addInitScript(() => {
    localStorage['vantrel.p6.prefs.v1'] = '{"dateFormat":"mm/dd/yyyy"}';
  });
  await startInP6(page);
  await openProject(page, project);
  await activityRow(page, 'Activity A').getByText('03/09/2026').dblclick();
  await typeInto(page, '04/06/2026');
  await expect(activityRow(page, 'Activity A')).toContainText('04/06/2026');

  await page.keyboard.press('Control+Alt+2');
  await expect(sheet(page)).toBeVisible();
  await expect(taskCell(page, 'Activity A', 'Start')).toHaveText('Mon 04/06/26');
  await taskCell(page, 'Activity A', 'Start').click();
  await typeInto(page, '04/07/2026');
  await expect(taskCell(page, 'Activity A', 'Start')).toHaveText('Tue 04/07/26');
  await taskCell(page, 'Activity A', 'Start').click();
  await typeInto(page, '13/04/2026');
  await expect(message(page)).toHaveText('"13/04/2026" is not a date. Type it as mm/dd/yy.');
  await page.keyboard.press('Escape');

  await taskCell(page, 'Activity A', 'Task Name').dblclick();
  await turnTo(page, 'Advanced');
  await field(page, 'Deadline').fill('05/06/2026');
  await press(page, 'OK');
  await taskCell(page, 'Activity A', 'Task Name').dblclick();
  await turnTo(page, 'Advanced');
  await expect(field(page, 'Deadline')).toHaveValue('05/06/2026');
  await page.keyboard.press('Escape');

  await page.keyboard.press('Control+Alt+1');
  await showWindow(page, 'WBS');
  await page.getByLabel('WBS Name of 1', { exact: true }).click();
  await press(page, 'Budgets…');
  const budget = page.getByLabel('Original budget of 1 Hall');
  await expect(budget).toHaveValue('12,500');
  await budget.fill('13,500');
  await budget.blur();
  await expect(budget).toHaveValue('13,500');
});
