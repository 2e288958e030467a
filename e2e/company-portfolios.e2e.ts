/*
 * Drives the Project Portfolios dialog in a real browser over two stored projects, one of whose
 * stored content is spoiled first. One portfolio is added, filled, cut, pasted twice and deleted,
 * and the rows of the grid are compared after each stage. Dialog and test share the list under one
 * localStorage key, which the test also changes behind the dialog's back. The steps build on each
 * other: later rows depend on the clipboard and the selection left by earlier ones.
 */
import { expect, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, showWindow, startInP6, storeProject } from './p6-screen';
import { failOnPageErrors, row } from './screen';

test.beforeEach(failOnPageErrors);

test('projects are gathered in portfolios, beside those of others, and a damaged one is told of', async ({ page }) => {
  await startInP6(page);
  for (const projectCode of ['BRIDGE', 'TUNNEL']) {
    await storeProject(page, { ...exampleProject({ A: {} }), projectId: projectCode, projectCode });
  }
  await page.evaluate(async () => {
    const opening = indexedDB.open('vantrel-local');
    await new Promise((done) => opening.addEventListener('success', done));
    const store = opening.result.transaction('projects', 'readwrite').objectStore('projects');
    const all = store.getAll();
    // Waiting for each request in turn keeps the transaction alive: the code after the await runs
    // while the success event is still being handled, so the put below may still use the same
    // store.
    await new Promise((done) => all.addEventListener('success', done));
    const record = all.result.find(({ summary }) => summary.code === 'BRIDGE');
    // Only the content becomes broken JSON, a lone brace. The summary stays, so the project is
    // still listed and can be ticked below, although its figures cannot be read.
    const writing = store.put({ ...record, project: { body: new Blob(['{']), tables: null } }, record.summary.id);
    await new Promise((done) => writing.addEventListener('success', done));
    opening.result.close();
  });
  // The page that has saved it knows its figures.
  await page.reload();
  await showWindow(page, 'Tracking');
  await expect(page.locator('.p6-pane').getByRole('status')).toHaveText('1 project; 1 could not be read');

  await fromMenu(page, 'Enterprise', 'Project Portfolios…');
  const dialog = page.getByRole('dialog', { name: 'Project Portfolios' });
  const portfolios = dialog.getByRole('grid', { name: 'Portfolios' });
  const press = (name: string) => dialogButton(page, name).click();
  await expect(dialogButton(page, 'Paste')).toBeDisabled();

  await press('Add');
  await page.keyboard.type('Crossings');
  await expect(page.locator('.p6-pane option', { hasText: 'Crossings' })).toBeAttached();
  await dialog.getByRole('tab', { name: 'Projects' }).click();
  await dialog.getByRole('checkbox', { name: 'TUNNEL in Crossings' }).check();
  // Another tab adds one of its own.
  await page.evaluate(() => {
    const key = 'vantrel.portfolios.v1';
    // A page gets no storage event for its own writes, so the dialog is not told of this entry.
    // Ticking BRIDGE next has to start from the stored list, or Theirs would be lost.
    localStorage[key] = JSON.stringify([...JSON.parse(localStorage[key]), { id: 'other', name: 'Theirs' }]);
  });
  await dialog.getByRole('checkbox', { name: 'BRIDGE in Crossings' }).check();
  await expect(portfolios.getByRole('row')).toHaveText([/Portfolio Name/, /Global/, 'Crossings2', 'Theirs0']);

  await press('Cut');
  await press('Paste');
  // A cut portfolio can be pasted more than once. Both copies bear the same name and hold both
  // projects, hence the 2 after each, and they come after Theirs.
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
