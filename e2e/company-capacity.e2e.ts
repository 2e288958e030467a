/*
 * Stores two projects that use the same crew and checks that capacity planning adds up their
 * demand. Neither project exceeds the crew's hours alone, but together they do. A portfolio with
 * one of them then narrows the view, and a switch to roles brings in work that is assigned to no
 * resource.
 */
import { expect, test } from '@playwright/test';
import { at, exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, startInP6, storeProject } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const planned = { start: at('2026-06-01 08:00'), finish: at('2026-06-30 17:00') };

/** A project whose crew works in June 2026, which has 176 working hours; each project has its own id for the crew. */
function projectWithCrew(projectId: string, projectCode: string, hours: number) {
  // The ids differ between the projects while the code CREW is the same, so the demand can be
  // added up by code but not by id.
  const crew = exampleResource(`crew-${projectId}`, { code: 'CREW', name: 'Steel crew', roleIds: ['erector'] });
  // The first assignment gives the crew its hours. The second names no resource but just the role,
  // with 20 hours that count in the view of roles alone.
  return exampleProject({ A: planned }, [], {
    projectId,
    projectCode,
    resources: [crew],
    roles: [{ id: 'erector', code: 'ERECT', name: 'Steel erector', pricePerUnit: 0 }],
    assignments: [
      exampleAssignment('A', crew.id, { remainingQty: hours }),
      { ...exampleAssignment('A', '', { remainingQty: 20 }), roleId: 'erector' },
    ],
  });
}

test('a crew that two stored projects share is overloaded, and not by one of them alone', async ({ page }) => {
  await startInP6(page);
  await storeProject(page, projectWithCrew('n', 'NORTH', 100));
  await storeProject(page, projectWithCrew('s', 'SOUTH', 90));
  await fromMenu(page, 'Enterprise', 'Project Portfolios…');
  await dialogButton(page, 'Add').click();
  await page.keyboard.type('Far away');
  await page.getByRole('tab', { name: 'Projects' }).click();
  await page.getByRole('checkbox', { name: 'SOUTH in Far away' }).check();
  await dialogButton(page, 'Close').click();

  await fromMenu(page, 'Enterprise', 'Capacity Planning…');
  const dialog = page.getByRole('dialog', { name: 'Capacity Planning' });
  const rows = dialog.getByRole('grid').getByRole('row');
  await expect(dialog.getByRole('status')).toHaveText('2 projects: NORTH, SOUTH');
  // The demand is 100 + 90 = 190 against 176, which is 22 working days of 8 hours. The 20 role
  // hours of each project are missing here, as no crew is assigned to them.
  await expect(rows).toHaveText(['ResourceJun-26', 'CREW – Steel crewDemand190', 'Capacity176']);
  const overloaded = dialog.getByRole('gridcell', { name: '190, over capacity' });
  await expect(overloaded).toHaveAttribute('title', 'NORTH: 100\nSOUTH: 90');
  // Tab from the drop-down reaches the overloaded cell, so its breakdown is available without a
  // mouse.
  await dialog.getByRole('combobox', { name: 'Show' }).focus();
  await page.keyboard.press('Tab');
  await expect(dialog.getByText('SOUTH: 90')).toBeVisible();
  await expect(overloaded).toHaveAccessibleDescription('NORTH: 100 SOUTH: 90');

  await dialog.getByRole('combobox', { name: 'Portfolio' }).selectOption('Far away');
  await expect(dialog.getByRole('status')).toHaveText('1 project: SOUTH');
  await expect(rows).toHaveText([/^Resource/, /^CREW – Steel crewDemand90/, 'Capacity176']);
  // The name matches as a part, so this finds no overloaded cell of any amount: 90 fits within
  // 176.
  await expect(dialog.getByRole('gridcell', { name: 'over capacity' })).toHaveCount(0);

  await dialog.getByRole('combobox', { name: 'Show' }).selectOption('Roles');
  // The role's demand is 110: the 90 hours of the crew, which has this role, and the 20 assigned
  // to the role itself.
  await expect(rows).toHaveText(['RoleJun-26', 'ERECT – Steel erectorDemand110', 'Capacity176']);
});
