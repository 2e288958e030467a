import { expect, type Locator, type Page, test } from '@playwright/test';
import { expectAutosaved } from './autosaved';
import { activityRow, openBuilding, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const card = (page: Page) => page.getByRole('dialog', { name: /^Training: / });
const cardButton = (page: Page, name: string) => card(page).locator('footer').getByRole('button', { name });
const centre = (page: Page) => page.getByRole('dialog', { name: 'Vantrel Learn' });
const heading = (page: Page) => card(page).getByRole('heading', { level: 3 });

/** The steps that speak of nothing on the screen. All others ring what they mean. */
const withoutRing = [
  'Get ready',
  'Lesson complete',
  'Welcome',
  'How dates are worked out',
  'What every update does',
  'The approved plan',
  'The same thing, two words',
  'A question',
  'One more',
];

test('all lessons can be walked by what their cards show, and ring what they speak of', async ({ page }) => {
  test.setTimeout(360_000);
  await startInP6(page);
  await page.getByRole('button', { name: 'Start training mode' }).click();
  await centre(page).getByRole('button', { name: 'Start', exact: true }).first().click();

  for (let lesson = 1; lesson <= 10; lesson++) {
    await test.step(`lesson ${lesson}`, () => walkLesson(page));
    await cardButton(page, lesson < 10 ? 'Next lesson' : 'Finish').click();
  }
  await expect(card(page)).toBeHidden();
  await page.getByRole('button', { name: 'Learn' }).click();
  await expect(centre(page)).toContainText('100%');
  await expect(centre(page).getByRole('button', { name: 'Review', exact: true })).toHaveCount(10);
});

/** Goes from the first step of a lesson to the last. */
async function walkLesson(page: Page): Promise<void> {
  for (let step = 1; ; step++) {
    await expect(card(page).locator('.lesson-count')).toHaveText(new RegExp(`^${step} /`));
    const title = (await heading(page).textContent())!;
    await expect(page.locator('.lesson-spotlight'), title).toHaveCount(withoutRing.includes(title) ? 0 : 1);
    if (title === 'Lesson complete') return;
    const options = card(page).locator('.lesson-quiz button');
    if (await options.count()) {
      await options.nth(1).click();
      await expect(card(page)).toContainText('Correct. ');
    }
    await doTask(page);
    // A step whose task has just been done goes on by itself.
    await card(page)
      .filter({ hasText: new RegExp(`${step} / `) })
      .getByRole('button', { name: 'Next' })
      .click({ timeout: 1500 })
      .catch(() => {});
  }
}

async function doTask(page: Page): Promise<void> {
  const showMe = cardButton(page, 'Show me');
  if (!(await showMe.isVisible())) return;
  await showMe.click();
  const run = page.getByRole('dialog', { name: 'Schedule' }).getByRole('button', { name: 'Schedule', exact: true });
  await expect(run.or(card(page).getByText('Done', { exact: true })).first()).toBeVisible();
  if (await run.isVisible()) await run.click();
}

test('a lesson changes no other project than its sample without asking', async ({ page }) => {
  const beginAt = (step: number) =>
    page.evaluate((place) => {
      localStorage['vantrel.training.v1'] = JSON.stringify({ lessonId: 'logic', step: place });
    }, step);
  const activities = page.getByText(/^\d+ of \d+ activities$/);
  const question = page.getByRole('dialog', { name: /is open, not the sample project/ });
  await openBuilding(page);
  await beginAt(2);
  await expectAutosaved(page, 'DEMO-RC');
  await page.reload();
  await page.getByRole('button', { name: 'Restore' }).click();
  const count = (await activities.textContent())!;

  await expect(heading(page)).toHaveText('Add an activity');
  await cardButton(page, 'Show me').click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(activities).toHaveText(count);
  await cardButton(page, 'Show me').click();
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(heading(page)).toHaveText('Name it');
  await expect(activities).not.toHaveText(count);

  // After a reload, nobody knows any more which activity was added for practice.
  await beginAt(8);
  await page.reload();
  await page.getByRole('button', { name: 'Restore' }).click();
  await expect(heading(page)).toHaveText('Take it away again');
  const more = (await activities.textContent())!;
  await cardButton(page, 'Show me').click();
  await cardButton(page, 'Skip').click();
  await expect(heading(page)).toHaveText('Tidy up');
  await expect(activities).toHaveText(more);
});

test('the learning centre holds the keys of the project under it, and frames the course', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'Excavation').click();
  await page.keyboard.press('Insert');
  await page.keyboard.press('Escape');
  const activities = page.getByText(/^\d+ of \d+ activities$/);
  const count = (await activities.textContent())!;

  await page.getByRole('button', { name: 'Learn' }).click();
  await page.keyboard.press('Control+z');
  await page.keyboard.press('Insert');
  await centre(page).getByRole('button', { name: 'Glossary' }).click();
  await page.keyboard.type('FREE');
  await expect(centre(page).getByRole('term')).toHaveText(['Free float · Free slack (Project)']);
  await page.keyboard.type('x');
  await expect(centre(page)).toContainText('No term matches “FREEx”.');

  await centre(page).getByRole('button', { name: 'Course:' }).click();
  const course = page.frameLocator('iframe[title="Planning and Controls course"]');
  await course.getByRole('button', { name: '← Back to Vantrel' }).click();
  await expect(centre(page).getByRole('heading', { name: 'Learn Vantrel on the live application' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(centre(page)).toBeHidden();
  await expect(activities).toHaveText(count);
  await expect(page.getByRole('button', { name: 'Learn' })).toBeFocused();
});

test('keys alone lead through a lesson, also over a dialog', async ({ page }) => {
  const next = cardButton(page, 'Next');
  const press = async (button: Locator) => {
    await button.focus();
    await page.keyboard.press('Enter');
  };
  await startInP6(page);
  await press(page.getByRole('button', { name: 'Start training mode' }));
  await press(centre(page).getByRole('button', { name: 'Start', exact: true }).first());
  await expect(next).toBeFocused();
  await press(card(page).getByRole('button', { name: 'Minimise' }));
  const pill = page.getByRole('button', { name: /step 1\/12$/ });
  await expect(pill).toBeFocused();

  const help = page.getByRole('dialog', { name: 'Getting started' }).getByRole('article');
  await page.keyboard.press('?');
  await expect(help).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(pill).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(next).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(help).toBeFocused();
  await page.keyboard.press('Escape');

  await press(card(page).getByRole('button', { name: 'Leave training' }));
  await expect(page.getByRole('button', { name: 'Learn' })).toBeFocused();
});
