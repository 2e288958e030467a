/*
 * Edits the risk scoring matrix in its dialog and follows three risks through the heat map, then
 * through a file, a reset and an undo. A cell of the map is looked up by its title, which spells
 * out the number of risks, both levels and the score, so one lookup checks them all together. The
 * steps build on each other: the thresholds and names set in one are still in force in the next.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, openProject, p6Status, reopenFromFile, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const field = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
const table = (page: Page, name: string) => dialog(page).getByRole('table', { name, exact: true });
const undo = (page: Page) => page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Undo' });

test('risks move through the heat map as the matrix is edited, and it can be reset', async ({ page }) => {
  const risk = (id: string, Probability: string, delay: string) => ({
    id,
    activityId: null,
    values: { Probability, 'Impact (Schedule)': delay },
  });
  // The first risk gives its probability as a letter and the second as a percentage. The third has
  // no impact, which makes it the one that is not scored.
  const risks = [risk('1', 'H', '20'), risk('2', '35%', '20'), risk('3', 'High', '')];
  const heat = (text: string) => table(page, 'Heat map').getByTitle(text, { exact: true });
  const score = field(page, 'Score for High probability and Medium impact');
  await startInP6(page);
  await openProject(page, exampleProject({ A: {} }, [], { registers: { risks } }));
  await fromMenu(page, 'Enterprise', 'Risk Scoring Matrix…');
  await expect(dialog(page)).toContainText('3 risks, 1 not scored.');
  await expect(heat('1 risk: High probability, Medium impact (score 12)')).toHaveClass(/high/);
  await expect(dialog(page).getByRole('button', { name: 'Reset to default' })).toBeDisabled();

  await test.step('a number is kept as it is typed, and is read for what it is', async () => {
    await score.fill('');
    await expect(score).toHaveValue('');
    // The comma is read as a decimal sign, so "7,5" is the score 7.5.
    await page.keyboard.type('7,5');
    await expect(heat('1 risk: High probability, Medium impact (score 7.5)')).toHaveClass(/medium/);
    const cost = field(page, 'Impact from cost of High');
    await cost.click();
    await cost.press('ControlOrMeta+a');
    await page.keyboard.type('2.5M');
    // Lowering the threshold from which a score is high to 7 turns the 7.5 from medium to high. It
    // also takes the focus from the cost, which is then written out as 2,500,000.
    await field(page, 'High from score').fill('7');
    await expect(cost).toHaveValue('2,500,000');
    await expect(heat('1 risk: High probability, Medium impact (score 7.5)')).toHaveClass(/high/);
  });

  await test.step('a higher threshold moves a risk down, and a new label names both scales', async () => {
    // The risk at 35% now lies below the 40 needed for Medium. It falls to Low, and its score from
    // 9 to 6.
    await field(page, 'Probability from % of Medium').fill('40');
    await expect(heat('1 risk: Low probability, Medium impact (score 6)')).toHaveText('1');
    const name = field(page, 'Name of level 2');
    // The first name is taken. The second is refused because capitals make no difference between
    // names, and the field goes back to Minor.
    for (const typed of ['Minor', 'high']) {
      await name.fill(typed);
      await name.press('Enter');
      // Another level is called High.
      await expect(name).toHaveValue('Minor');
    }
    // Level 2 is shared by both scales, so one new name shows on either side. A cell without risks
    // stays blank instead of showing 0.
    await expect(heat('0 risks: Minor probability, Minor impact (score 4)')).toHaveText('');
  });

  await dialogButton(page, 'Close').click();
  await reopenFromFile(page);
  await fromMenu(page, 'Enterprise', 'Risk Scoring Matrix…');
  await expect(heat('1 risk: Minor probability, Medium impact (score 6)')).toHaveText('1');
  await dialog(page).getByRole('button', { name: 'Reset to default' }).click();
  await expect(dialog(page).getByRole('button', { name: 'Reset to default' })).toBeDisabled();
  // With the default thresholds back, 35% is Medium again and scores 9.
  await expect(heat('1 risk: Medium probability, Medium impact (score 9)')).toHaveText('1');
  await dialogButton(page, 'Close').click();
  await undo(page).click();
  await expect(p6Status(page)).toContainText('Undid: Default risk matrix');
  await fromMenu(page, 'Enterprise', 'Risk Scoring Matrix…');
  // The reset is a single undo step that brings back the whole edited matrix, here seen by the
  // threshold of 7.
  await expect(field(page, 'High from score')).toHaveValue('7');
});
