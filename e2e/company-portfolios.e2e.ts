import { expect, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, startInP6, storeProject } from './p6-screen';
import { failOnPageErrors, row } from './screen';

test.beforeEach(failOnPageErrors);

test('projects are gathered in portfolios, beside those of others', async ({ page }) => {
  await startInP6(page);
  for (const projectCode of ['BRIDGE', 'TUNNEL']) {
    await storeProject(page, { ...exampleProject({ A: {} }), projectId: projectCode, projectCode });
  }
  await fromMenu(page, 'Enterprise', 'Project Portfolios…');
  const dialog = page.getByRole('dialog', { name: 'Project Portfolios' });
  const portfolios = dialog.getByRole('table', { name: 'Portfolios' });
  const press = (name: string) => dialogButton(page, name).click();
  await press('Paste');
  await expect(dialog.getByRole('alert')).toHaveText('Cut or copy a portfolio first.');

  await press('Add');
  await page.keyboard.type('Crossings');
  await dialog.getByRole('tab', { name: 'Projects' }).click();
  await dialog.getByRole('checkbox', { name: 'TUNNEL in Crossings' }).check();
  // Another tab adds one of its own.
  await page.evaluate(() => {
    const key = 'vantrel.portfolios.v1';
    localStorage[key] = JSON.stringify([...JSON.parse(localStorage[key]), { id: 'other', name: 'Theirs' }]);
  });
  await dialog.getByRole('checkbox', { name: 'BRIDGE in Crossings' }).check();
  await expect(portfolios.getByRole('row')).toHaveText([/Portfolio Name/, /Global/, 'Crossings2', 'Theirs0']);

  await press('Cut');
  await press('Paste');
  await press('Paste');
  const copies = ['Crossings (copy)2', 'Crossings (copy)2'];
  await expect(portfolios.getByRole('row')).toHaveText([/Portfolio Name/, /Global/, 'Theirs0', ...copies]);
  await row(page, 'Theirs').click();
  await press('Delete');
  await expect(page.getByText('Delete portfolio Theirs? Its projects stay in the database.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(portfolios.getByRole('row')).toHaveText([/Portfolio Name/, /Global/, ...copies]);
  await expect(dialogButton(page, 'Cut')).toBeDisabled();
});
