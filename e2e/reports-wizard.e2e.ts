/*
 * Drives the dashboard wizard in a real browser, from choosing a project and a baseline to the
 * finished dashboard and its later setup. The projects are built in the test process and put into
 * storage by store, so each test decides what the wizard finds there. The first test is one long
 * path in which each step relies on the choices made before it. The second opens the same wizard
 * with nothing loaded and leaves it by Escape.
 */
import { expect, type Page, test } from '@playwright/test';
import { createBaseline } from '../src/core/edits/baselines';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { startInP6, storeProject } from './p6-screen';
import { openReports, startFrom, wizard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Both helpers look inside the wizard alone, and exact keeps a short name such as Next from
 * matching a longer one.
 */
const press = (page: Page, name: string) => wizard(page).getByRole('button', { name, exact: true }).click();
const radio = (page: Page, name: string) => wizard(page).getByRole('radio', { name, exact: true });

async function openWizard(page: Page): Promise<void> {
  await openReports(page);
  await startFrom(page, 'Dashboard wizard…');
}

/**
 * Stores a project of two activities on the same day, linked A to B. A baseline name adds a
 * baseline made from those same dates, so its coverage is complete: 2 of 2 activities, shown later
 * as 100%.
 */
async function store(page: Page, projectCode: string, baseline?: string): Promise<void> {
  const day = { start: Date.parse('2026-03-09T08:00Z'), finish: Date.parse('2026-03-09T17:00Z') };
  const project = exampleProject({ A: day, B: day }, ['A FS B'], { projectCode });
  await storeProject(page, baseline ? createBaseline(project, baseline).schedule : project);
}

test('the wizard makes a dashboard for another stored project under one of its baselines', async ({ page }) => {
  await startInP6(page);
  await store(page, 'TOWER', 'Tender');
  // BRIDGE is stored last and is the open project afterwards, which makes TOWER the other stored
  // project that the test needs.
  await store(page, 'BRIDGE');
  await openWizard(page);
  const project = wizard(page).getByRole('combobox', { name: 'Project' });
  await expect(project).toBeFocused();
  await expect(project.locator('option')).toHaveText([
    'The open project (BRIDGE)',
    'BRIDGE – Example',
    'TOWER – Example',
  ]);
  // The stored copy is preselected, not the entry for the open project at the top of the list.
  await expect(project.locator(':checked')).toHaveText('BRIDGE – Example');
  await project.selectOption('TOWER – Example');
  await expect(wizard(page)).toContainText('TOWER – Example: 2 activities, data date 09-Mar-26, 1 stored baseline.');

  await press(page, '2. Baseline');
  await expect(radio(page, 'Project baseline (as assigned)')).toBeFocused();
  // Arrow keys move a radio group's choice only from the focused radio, so the focus checked above
  // is a precondition of this step.
  await page.keyboard.press('ArrowDown');
  await expect(radio(page, 'Tender')).toBeChecked();
  await expect(wizard(page)).toContainText('Data date 09-Mar-26 · 100% of activities have baseline dates');

  // The baselines of one project mean nothing to another.
  await press(page, '1. Project');
  // Going to BRIDGE and back to TOWER must drop the choice of Tender, although TOWER still has
  // that baseline.
  await project.selectOption('BRIDGE – Example');
  await project.selectOption('TOWER – Example');
  await press(page, 'Next');
  await expect(radio(page, 'Project baseline (as assigned)')).toBeChecked();
  await press(page, '4. Check');
  // The stored baseline was never assigned to the project, so the assigned one covers 0% while
  // Tender covers 100%. The unmet requirement is reported but does not block: creation stays
  // possible under another button name.
  await expect(wizard(page)).toContainText('✕ Baseline assigned (required) Project baseline (as assigned): 0%');
  await expect(wizard(page).getByRole('button', { name: 'Create anyway' })).toBeVisible();
  await press(page, '2. Baseline');
  await radio(page, 'Tender').check();

  await press(page, 'Next');
  await radio(page, 'Planning dashboard').check();
  await wizard(page).getByLabel('Dashboard name').fill('For the board');
  // The first Enter leads from the name field to the check, the second creates the dashboard. The
  // expectation between them keeps the second from being pressed too early.
  await page.keyboard.press('Enter');
  await expect(wizard(page)).toContainText('✓ Baseline assigned (required) Tender: 100% of activities');
  await page.keyboard.press('Enter');
  await expect(wizard(page)).toBeHidden();
  await expect(page.getByRole('textbox', { name: 'Dashboard name' })).toHaveValue('For the board');
  await expect(page.locator('.widget.kind-gauge')).toHaveCount(3);

  // Its setup starts from what was chosen.
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Setup: project and baseline…' }).click();
  await expect(wizard(page).getByRole('heading')).toHaveText('Dashboard setup – For the board');
  // A locator is looked up anew at each use, so the one made for the first wizard also finds the
  // combobox of this setup dialog.
  await expect(project.locator(':checked')).toHaveText('TOWER – Example');
  await press(page, '2. Baseline');
  await expect(radio(page, 'Tender')).toBeChecked();
  await radio(page, 'Project baseline (as assigned)').check();
  await press(page, 'Next');
  await press(page, 'Apply');
  // The changed baseline has to reach the dashboard itself, outside the wizard, with the same 0%
  // that the check gave.
  await expect(page.locator('.readiness :checked')).toHaveText('Project baseline (as assigned) (0% of activities)');
});

test('without a project, the wizard does not call it ready', async ({ page }) => {
  await startInP6(page);
  // Waiting for this offer proves that the start screen is drawn and no project is open before the
  // wizard is opened.
  await expect(page.getByRole('button', { name: 'or a small RC building' })).toBeVisible();
  await openWizard(page);
  await expect(wizard(page)).toContainText('No project loaded.');
  await press(page, '2. Baseline');
  await expect(wizard(page)).toContainText('Load a project first.');
  await press(page, '4. Check');
  await expect(wizard(page)).toContainText('No project loaded.');
  await expect(wizard(page)).not.toContainText('prerequisites');
  await expect(wizard(page).getByRole('button', { name: 'Create anyway' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(wizard(page)).toBeHidden();
  // Escape on the last step must leave nothing behind, not even an unfinished dashboard.
  await expect(page.getByText('No dashboards yet.')).toBeVisible();

  // The key still opens the reports after they were closed.
  await page.getByRole('button', { name: 'Back to the schedule' }).click();
  await openWizard(page);
  await expect(wizard(page)).toBeVisible();
});
