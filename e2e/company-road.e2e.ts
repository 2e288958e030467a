/*
 * Plays one long story twice, once on the browser's own database and once on a team server, to
 * show that both behave alike. Two projects that share a crew are imported from generated XER
 * files, filed, put into a portfolio, linked across their border, saved, and finally held against
 * the crew's capacity. The steps run in order on one page, and each relies on the names,
 * selections and stored projects of those before it.
 */
import { expect, type Page } from '@playwright/test';
import { at, exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { exportXer } from '../src/interchange/xer/write-schedule';
import { chooseFile } from './files';
import {
  activityRow,
  activityRows,
  dialogButton,
  fromMenu,
  p6Status,
  paneTool,
  showWindow,
  startInP6,
} from './p6-screen';
import { failOnPageErrors } from './screen';
import { signedIn, test } from './team-server';

/** The file of a project that takes 100 of the 176 hours which the crew of both has in March 2026. */
function xerOf(projectCode: string, activityCode: string) {
  // Both files describe the crew with the same id and code, and capacity planning has to add up
  // its work over both projects. With 22 working days of 8 hours in the month, 176 hours are to be
  // had; 100 fit, but twice 100 do not.
  const crew = exampleResource('crew', { code: 'CREW', name: 'Steel crew' });
  const project = exampleProject({ [activityCode]: { hours: 40 } }, [], {
    projectCode,
    projectName: `${projectCode} works`,
    plannedStart: at('2026-03-09 08:00'),
    resources: [crew],
    assignments: [exampleAssignment(activityCode, crew.id, { budgetQty: 100, remainingQty: 100 })],
  });
  return { name: `${projectCode}.xer`, content: Buffer.from(exportXer(project).bytes) };
}

const treeRow = (page: Page, name: string) => page.getByRole('treegrid').getByRole('row', { name });
const pressOk = (page: Page) => page.getByRole('button', { name: 'OK', exact: true }).click();
const save = (page: Page) => page.keyboard.press('ControlOrMeta+s');

async function openOnly(page: Page, code: string): Promise<void> {
  await showWindow(page, 'Projects');
  await treeRow(page, code).dblclick();
  // The space after the code keeps a message about several projects opened together from passing,
  // as long as its code is not the one looked for.
  await expect(p6Status(page)).toContainText(`Opened ${code} `);
}

/** Two projects come from files, are filed, scheduled as one, and watched side by side. */
async function road(page: Page): Promise<void> {
  await test.step('two projects are imported under a new node of the EPS', async () => {
    await showWindow(page, 'Projects');
    await paneTool(page, 'Add EPS…').click();
    await page.getByLabel('Answer').fill('CIV | Civil');
    await pressOk(page);
    for (const file of [xerOf('BRIDGE', 'B100'), xerOf('TUNNEL', 'T100')]) {
      // An import files its project under the selected node, so the node is selected anew before
      // each file. The dialog later counts 2 projects there.
      await treeRow(page, 'CIV Civil').click();
      await chooseFile(page, file, () => paneTool(page, 'Import XER…').click());
      // Cutting the name to six characters works since both codes have that length: BRIDGE.xer
      // gives BRIDGE.
      await expect(treeRow(page, `${file.name.slice(0, 6)} works`)).toBeVisible();
    }
  });

  await test.step('the node is renamed, and its projects with it', async () => {
    await fromMenu(page, 'Enterprise', 'Enterprise Project Structure…');
    await page.getByRole('dialog').getByRole('row', { name: /CIV/ }).click();
    await page.getByLabel('EPS ID').fill('ROADS');
    await page.getByLabel('EPS Name').fill('Roads');
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog').getByRole('row', { name: 'ROADS Roads 2' })).toBeVisible();
    await dialogButton(page, 'Close').click();
  });

  await test.step('both are put into a portfolio', async () => {
    await fromMenu(page, 'Enterprise', 'Project Portfolios…');
    await dialogButton(page, 'Add').click();
    await page.keyboard.type('This year');
    await page.getByRole('dialog').getByRole('tab', { name: 'Projects' }).click();
    for (const code of ['BRIDGE', 'TUNNEL']) await page.getByRole('checkbox', { name: `${code} in This year` }).check();
    await dialogButton(page, 'Close').click();
  });

  await test.step('opened together, they are linked and scheduled as one network', async () => {
    await showWindow(page, 'Projects');
    await treeRow(page, 'BRIDGE').click();
    await treeRow(page, 'TUNNEL').click({ modifiers: ['ControlOrMeta'] });
    await paneTool(page, 'Open 2 projects together').click();
    await expect(p6Status(page)).toContainText('Opened 2 projects together: BRIDGE + TUNNEL.');
    await activityRow(page, 'B100').click();
    // B100 is selected before T100, and the link has to run in that direction: T100 moves from the
    // 9th to the 16th, after B100 is done.
    await activityRow(page, 'T100').click({ modifiers: ['ControlOrMeta'] });
    await page.keyboard.press('ControlOrMeta+l');
    await page.keyboard.press('F9');
    await page.keyboard.press('Enter');
    await expect(activityRow(page, 'T100')).toContainText('16-Mar-26');
  });

  await test.step('saved, undone and saved again, each goes to its own copy', async () => {
    await save(page);
    await expect(p6Status(page)).toContainText('Saved 2 projects (BRIDGE, TUNNEL).');
    await page.getByRole('row', { name: 'T100' }).getByRole('gridcell').nth(1).dblclick();
    await page.keyboard.press('ControlOrMeta+a');
    await page.keyboard.type('Bore by hand');
    await page.keyboard.press('Enter');
    await page.keyboard.press('ControlOrMeta+z');
    await expect(activityRow(page, 'Bore by hand')).toHaveCount(0);
    await save(page);
    // What counts is the content and not that something was typed: a renaming that has been undone
    // leaves nothing to store, in either project.
    await expect(p6Status(page)).toContainText('Nothing has changed in BRIDGE, TUNNEL.');
    for (const [code, activity] of [
      ['BRIDGE', 'B100'],
      ['TUNNEL', 'T100'],
    ]) {
      await openOnly(page, code);
      // One activity in each shows that the joint network was taken apart again on saving, with no
      // row of the other project left in a copy.
      await expect(activityRows(page)).toHaveCount(1);
      await expect(activityRow(page, activity)).toBeVisible();
    }
    // The loop has left TUNNEL open by itself. Its date was worked out through the link to B100
    // and must hold although BRIDGE is not open now.
    await expect(activityRow(page, 'T100')).toContainText('16-Mar-26');
  });

  await test.step('both are tracked, and their crew has too much to do', async () => {
    await showWindow(page, 'Tracking');
    for (const code of ['BRIDGE', 'TUNNEL'])
      await expect(page.getByRole('row', { name: `${code} works` })).toBeVisible();
    await expect(page.getByRole('row', { name: 'Roads' }).first()).toBeVisible();
    await fromMenu(page, 'Enterprise', 'Capacity Planning…');
    const dialog = page.getByRole('dialog', { name: 'Capacity Planning' });
    await dialog.getByRole('combobox', { name: 'Portfolio' }).selectOption('This year');
    await expect(dialog.getByRole('status')).toHaveText('2 projects: BRIDGE, TUNNEL');
    // Exactly one cell may be over: the month in which the crew is asked for 200 hours and has
    // 176.
    await expect(dialog.getByRole('gridcell', { name: 'over capacity' })).toHaveCount(1);
  });
}

test('two projects of one company, in the browser', async ({ page }) => {
  // Called by hand in both tests instead of before each, since the server test works on a page
  // that it opens itself and not on the one Playwright hands out.
  failOnPageErrors({ page });
  await startInP6(page);
  await road(page);
});

test('two projects of one company, on the team server', async ({ server, browser }) => {
  const page = await signedIn(browser, server, 'ann');
  failOnPageErrors({ page });
  await road(page);
  // The context belongs to the signed-in page and not to Playwright's own page, so the test closes
  // it.
  await page.context().close();
});
