/*
 * Walks through a whole first session with the keyboard: setting up, planning, keeping a baseline,
 * recording progress and printing a report. The steps share one page and build on each other, and
 * on the place where the previous one left the focus, so they cannot be reordered or run singly.
 * Keys go out directly where the focus is known; `hand` is used to reach a control by its name.
 */
import { expect, test } from '@playwright/test';
import { keyboardOn } from './hands';
import { activityRow } from './p6-screen';
import { card } from './reports-screen';
import { button, failOnPageErrors, pressKeys } from './screen';

test.beforeEach(failOnPageErrors);
// Empty storage makes the application behave as on its first start, with the set-up dialog.
test.use({ storageState: { cookies: [], origins: [] } });

const works = ['Excavate', 'Footings', 'Slab', 'Walls', 'Roof', 'Windows', 'Services', 'Plaster', 'Paint', 'Hand over'];

test('from the first start to the report of an own plan by keyboard alone', async ({ page }) => {
  const { keyboard } = page;
  const press = (...keys: string[]) => pressKeys(page, ...keys);
  const hand = keyboardOn(page);
  const choose = async (...names: string[]) => {
    for (const name of names) await hand.press(button(page, name));
  };
  // The project's start is never typed, so it depends on this clock. Without a fixed day, a
  // Monday, the dates expected below would change with the day of the run.
  await page.clock.install({ time: new Date('2026-03-02T07:30:00') });
  // Has to be registered before the page is opened. The replacement leaves a mark on the body,
  // which the last check looks for.
  await page.addInitScript(() => {
    window.print = () => document.body.setAttribute('data-was-printed', '');
  });
  await page.goto('/');
  await expect(page.getByRole('dialog')).toBeFocused();
  // The first card is the P6 layout.
  await press('Tab', 'Enter');
  await choose('Next', 'Next', 'Start');
  await expect(page.getByText('No project open.')).toBeVisible();
  await choose('start a new one');
  await keyboard.type('HOUSE');
  await press('Tab');
  await keyboard.type('My house');
  await press('Escape');

  await test.step('ten activities, each after the one before, become the baseline', async () => {
    for (const name of works) {
      await press('Insert');
      await keyboard.type(name);
      await press('Tab');
      await keyboard.type(name === 'Hand over' ? '0' : '4');
      await press('Enter');
    }
    await press('F9', 'Enter');
    // Nine activities of four days are 36 working days, from Monday 2 March to Monday 20 April.
    // The handover has no duration and falls on the next working day. IDs rise by ten from A1000,
    // so the tenth is A1090.
    await expect(activityRow(page, 'A1090')).toContainText('21-Apr-26');
    await hand.menu('Project', 'Maintain Baselines…');
    await choose('Add (copy of current project)', 'Assign as Project Baseline');
    await press('Escape', 'Escape');
    // The keys of the next step start from the table, so the focus has to be back there once the
    // dialogs are closed.
    await expect(page.getByRole('group', { name: 'Activity table' })).toBeFocused();
  });

  await test.step('the first one ends a day late', async () => {
    await press('Control+Home', 'F6', 'Tab', 'ArrowRight');
    await hand.choose(page.getByRole('combobox', { name: 'Status' }), 'Complete');
    await hand.goTo(page.getByRole('textbox', { name: 'Actual finish' }));
    // Four days from 2 March end on Thursday the 5th; Friday the 6th is one working day late,
    // which moves the handover from 21 to 22 April.
    await keyboard.type('06-Mar-26 17:00');
    await press('F9');
    await keyboard.type('09-Mar-26');
    await press('Enter');
    await expect(activityRow(page, 'A1090')).toContainText('22-Apr-26');
  });

  await test.step('the report says so, and can be printed', async () => {
    await press('Control+Alt+4');
    await hand.press(page.locator('.dash-new', { hasText: 'Project status' }));
    await press('F6');
    await choose('Done');
    await expect(card(page, 'Finish variance vs baseline')).toContainText('+1 day');
    await choose('PDF');
    await expect(page.locator('[data-was-printed]')).toBeAttached();
  });
});
