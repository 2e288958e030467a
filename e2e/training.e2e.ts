/*
 * Goes through the training lessons, first by the buttons of their cards and then by hand, and
 * checks how cards recover what is missing, how the learning centre keeps keys to itself and how
 * the keyboard moves between them. Progress lies in local storage under one key, where the tests
 * write a lesson and a step to begin in the middle of the course; it takes effect when the page
 * loads. Waiting for a card needs two functions together: tellOfLooks, installed before the page
 * loads, sends the event for which untilCardHasLooked listens.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { expectAutosaved } from './autosaved';
import { activityRow, openBuilding, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const card = (page: Page) => page.getByRole('dialog', { name: /^Training: / });
/**
 * Searches the footer alone, so that a button of the same name in the body of the card is not
 * taken.
 */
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

/** The lessons in the order in which they follow each other. */
const lessons = [
  { id: 'tour', name: 'Find your way around' },
  { id: 'activity', name: 'Read an activity' },
  { id: 'cpm', name: 'The critical path and float' },
  { id: 'update', name: 'The weekly update' },
  { id: 'baseline', name: 'Baselines and variance' },
  { id: 'evm', name: 'Cost and earned value' },
  { id: 'logic', name: 'Add an activity and its logic' },
  { id: 'msp', name: 'The Project layout' },
  { id: 'sim4d', name: 'Build it in 4D' },
  { id: 'reports', name: 'Dashboards and reports' },
];

// Makes one test for each lesson. As each one writes its own progress, none needs another to have
// run before it.
for (const [place, { id, name }] of lessons.entries()) {
  test(`the lesson "${id}" can be walked by what its cards show, and rings what they speak of`, async ({ page }) => {
    // Marks the lessons before this one as done. For "cpm", at place 2, these are "tour" and
    // "activity".
    const done = Object.fromEntries(lessons.slice(0, place).map((earlier) => [earlier.id, true]));
    // Init scripts run before the scripts of the page, so the application already gets the
    // replaced setInterval when it starts the timer of the card.
    await page.addInitScript(tellOfLooks);
    await page.addInitScript(
      (progress) => {
        // This runs again on every load. The assignment happens only while nothing is stored, so
        // progress that the application has written since is kept.
        localStorage['vantrel.training.v1'] ??= progress;
      },
      JSON.stringify({ done, lessonId: id, step: 0 }),
    );
    await startInP6(page);
    await expect(card(page)).toHaveAccessibleName(`Training: ${name}`);
    await walkLesson(page);
    // The last lesson has none after it, and its card offers "Finish" in place of "Next lesson".
    if (place + 1 < lessons.length) {
      await cardButton(page, 'Next lesson').click();
      await expect(card(page)).toHaveAccessibleName(`Training: ${lessons[place + 1].name}`);
      await card(page).getByRole('button', { name: 'Leave training' }).click();
    } else {
      await cardButton(page, 'Finish').click();
    }
    await expect(card(page)).toBeHidden();
    await page.getByRole('button', { name: 'Learn' }).click();
    // Finished lessons offer "Review". With ten lessons each is worth 10%, so after "cpm" there
    // are three such buttons and 30%.
    await expect(centre(page).getByRole('button', { name: 'Review', exact: true })).toHaveCount(place + 1);
    await expect(centre(page).getByText(`${(place + 1) * 10}%`, { exact: true })).toBeVisible();
  });
}

/** Goes from the first step of a lesson to the last. */
async function walkLesson(page: Page): Promise<void> {
  // The loop has no end condition of its own: it returns at the card "Lesson complete", whose
  // buttons are left to the caller. Cards count from 1, while the stored step counts from 0. The
  // space and slash in the pattern keep step 1 from matching a card numbered 10 or more.
  const counter = card(page).locator('.lesson-count');
  for (let step = 1; ; step++) {
    await expect(counter).toHaveText(new RegExp(`^${step} /`));
    // Read before anything is pressed: the card may go on by itself soon afterwards.
    const place = (await counter.textContent())!;
    const title = (await heading(page).textContent())!;
    // Until then, the ring of the step before still stands.
    await page.evaluate(untilCardHasLooked);
    // The title is passed as the message, so a failure tells which step has a ring too many or too
    // few.
    await expect(page.locator('.lesson-spotlight'), title).toHaveCount(withoutRing.includes(title) ? 0 : 1);
    if (title === 'Lesson complete') return;
    const options = card(page).locator('.lesson-quiz button');
    if (await options.count()) {
      // Counts from 0, so this is the second answer. It has to be the right one in each quiz of
      // the lessons.
      await options.nth(1).click();
      await expect(card(page)).toContainText('Correct. ');
    }
    const showMe = cardButton(page, 'Show me');
    if (await showMe.isVisible()) {
      // Read before the press, since the card may change with it. At such a step "Show me" leaves
      // the Schedule dialog open, and its button is still to be pressed.
      const asksForRun = await card(page).getByText('Schedule in the dialog').isVisible();
      await showMe.click();
      if (asksForRun) await runButton(page).click();
    }
    // Runs goOn in the page again and again until it returns true, with the counter as it was
    // before anything was pressed.
    await page.waitForFunction(goOn, place);
  }
}

/** Makes it known when the card has looked at the screen, which it does four times a second. */
function tellOfLooks(): void {
  // Holds the original before it is replaced below. A call of window.setInterval in its place
  // would lead back to startTelling without end.
  const start = window.setInterval.bind(window);
  // Returns the number of the timer, so clearInterval works as before.
  const startTelling = (look: () => void, ms: number) =>
    start(() => {
      look();
      // The card's timer is recognised by its period alone. If the application changed it from 250
      // ms, the event would not be sent, and whoever waits in untilCardHasLooked would hang. It is
      // sent after look has returned, so what the card found is already known.
      if (ms === 250) window.dispatchEvent(new Event('looked'));
    }, ms);
  Object.assign(window, { setInterval: startTelling });
}

/** The card is drawn right after it has looked. */
function untilCardHasLooked(): Promise<void> {
  // Waits for a look that comes after the call, not for one already past, and then gives the page
  // 50 ms to draw. As it runs in the page, it cannot use variables of the test.
  return new Promise((resolve) => {
    window.addEventListener('looked', () => setTimeout(resolve, 50), { once: true });
  });
}

/**
 * Dialog and button share their name, and so may a button of the page below, which is why the
 * search begins in the dialog.
 */
const runButton = (page: Page) =>
  page.getByRole('dialog', { name: 'Schedule' }).getByRole('button', { name: 'Schedule', exact: true });

/** Presses "Next" as soon as the card lets one, in the page: a moment later the card may have gone on by itself. */
function goOn(place: string): boolean {
  const card = document.querySelector('.lesson-card')!;
  // Has to be checked first: if the card has moved from "3 /12" to "4 /12" by itself, a press now
  // would skip a step.
  if (card.querySelector('.lesson-count')!.textContent !== place) return true;
  const next = card.querySelector<HTMLElement>('footer .primary')!;
  // A button with aria-disabled still receives clicks, so the state is read here. False makes
  // waitForFunction try again.
  if (next.ariaDisabled === 'true') return false;
  next.click();
  return true;
}

test('what a lesson asks for can be done by hand beside its card', async ({ page }) => {
  // Overwrites the stored progress, unlike the init script above, and needs a reload to take
  // effect. Steps count from 0, so 2 is the third card.
  const beginAt = (lessonId: string, step: number) =>
    page.evaluate(
      (place) => {
        localStorage['vantrel.training.v1'] = JSON.stringify(place);
      },
      { lessonId, step },
    );
  await startInP6(page);
  await beginAt('logic', 2);
  await page.reload();
  await expect(heading(page)).toHaveText('Add an activity');
  await page.getByRole('button', { name: '220 kV GIS substation (UAE)' }).click();

  await activityRow(page, 'Notice to Proceed').click();
  // No button of the card is used from here on: the lesson has to notice the change in the project
  // and go on by itself.
  await page.keyboard.press('Insert');
  await expect(heading(page)).toHaveText('Name it');
  await page.keyboard.press('Escape');
  await page.getByLabel('Name', { exact: true }).fill('Walk-down');
  // The card takes the name once the field is left.
  await page.keyboard.press('Tab');
  await expect(heading(page)).toHaveText('Set the duration');
  await page.getByRole('tab', { name: 'Status' }).click();
  await page.getByLabel('Original duration (days)').fill('3');
  await expect(heading(page)).toHaveText('A second predecessor');
  await page.getByRole('tab', { name: 'Predecessors' }).click();
  const link = page.locator('.p6-lowerbody section .row');
  // The first box of the row takes the predecessor and the last one the type of link, here SS,
  // start to start.
  await link.getByRole('combobox').first().fill('C-5060');
  await link.getByRole('combobox').last().selectOption('SS');
  await link.getByRole('spinbutton').fill('5');
  await link.getByRole('button', { name: 'Add' }).click();
  await expect(heading(page)).toHaveText('Schedule it');
  // A dialog does not lie in the dark around what is ringed.
  await page.keyboard.press('F9');
  await expect(runButton(page)).toBeVisible();
  await expect(page.locator('.lesson-spotlight')).toBeHidden();
  // Closes the dialog without scheduling, as the lesson is left at this point for another.
  await page.keyboard.press('Escape');

  await page.getByRole('radio', { name: '4D' }).click();
  // "Restore" brings back what was autosaved, so the reload has to wait for it.
  await expectAutosaved(page, 'GIS-220');
  await beginAt('sim4d', 2);
  await page.reload();
  await page.getByRole('button', { name: 'Restore', exact: true }).click();
  await expect(page.locator('.gantt-row').first()).toBeVisible();
  await cardButton(page, 'Next').click();
  // Space starts the player, which this step asks for, and the second press does what the step
  // "Pause" asks for.
  await page.keyboard.press('Space');
  await expect(heading(page)).toHaveText('Pause');
  await page.keyboard.press('Space');
  await expect(heading(page)).toHaveText('What it is good for');
});

test('a lesson changes no other project than its sample without asking', async ({ page }) => {
  const beginAt = (step: number) =>
    page.evaluate((place) => {
      localStorage['vantrel.training.v1'] = JSON.stringify({ lessonId: 'logic', step: place });
    }, step);
  const activities = page.getByText(/^\d+ of \d+ activities$/);
  const question = page.getByRole('dialog', { name: /is open, not the sample project/ });
  // Opens DEMO-RC, while the lesson has a sample of its own, so "Show me" has to ask before it
  // touches the project.
  await openBuilding(page);
  await beginAt(2);
  await expectAutosaved(page, 'DEMO-RC');
  await page.reload();
  await page.getByRole('button', { name: 'Restore', exact: true }).click();
  const count = (await activities.textContent())!;

  await expect(heading(page)).toHaveText('Add an activity');
  await cardButton(page, 'Show me').click();
  // Declining leaves the number of activities as it was. The same question is then answered with
  // OK, and the number changes.
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(activities).toHaveText(count);
  await cardButton(page, 'Show me').click();
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(heading(page)).toHaveText('Name it');
  await expect(activities).not.toHaveText(count);

  // The lesson was begun anew, and knows no activity of its own that it could take away.
  await beginAt(8);
  await page.reload();
  await page.getByRole('button', { name: 'Restore', exact: true }).click();
  await expect(heading(page)).toHaveText('Take it away again');
  await expect(card(page)).toContainText('Already done');
});

test('a card says what its step lacks and brings it back, and waits until a name has been typed', async ({ page }) => {
  // The card names what is missing and offers a button that repairs it. Each repair below uncovers
  // the next lack: with the sample open, the practice activity is still missing.
  const bringBack = async (missing: string, name: string) => {
    await expect(card(page)).toContainText(missing);
    await card(page).getByRole('button', { name, exact: true }).click();
  };
  await page.addInitScript(tellOfLooks);
  await page.addInitScript(() => {
    // Begins at the fourth card, "Name it", in a browser with no project. The reload further down
    // keeps the progress made by then, because a stored value is not replaced.
    localStorage['vantrel.training.v1'] ??= JSON.stringify({ lessonId: 'logic', step: 3 });
  });
  await startInP6(page);
  await bringBack('No project is open.', 'Open the sample');
  await bringBack('The activity that you added for practice is gone.', 'Add it again');
  const name = page.getByLabel('Name', { exact: true });
  await expect(name).toHaveValue('New Activity');
  await name.press('End');
  // The name now differs from "New Activity", but the field still has the focus, so the card must
  // not take it as finished.
  await name.press('Backspace');
  // Without this wait the next check could pass on the text from before the key was pressed.
  await page.evaluate(untilCardHasLooked);
  await expect(card(page)).toContainText('Your turn');
  await name.press('Tab');
  await expect(heading(page)).toHaveText('Set the duration');

  await page.getByTitle('Show on Bottom').selectOption('Nothing');
  await bringBack('The pane at the bottom is closed.', 'Open it');
  // Saved before the reload, so that there is a session to restore. Restoring it does not bring
  // back the selection, which the card then asks for.
  await expectAutosaved(page, 'GIS-220');
  await page.reload();
  await bringBack('your last session with it can be restored', 'Restore it');
  await bringBack('Your new activity is no longer selected.', 'Select it');
  await cardButton(page, 'Show me').click();
  await expect(heading(page)).toHaveText('A second predecessor');
});

test('the learning centre holds the keys of the project under it, and frames the course', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'Excavation').click();
  // Adds an activity, which gives Control+z something to undo. Escape then leaves the field for
  // its name.
  await page.keyboard.press('Insert');
  await page.keyboard.press('Escape');
  const activities = page.getByText(/^\d+ of \d+ activities$/);
  const count = (await activities.textContent())!;

  await page.getByRole('button', { name: 'Learn' }).click();
  await page.keyboard.press('Control+z');
  await page.keyboard.press('Insert');
  await centre(page).getByRole('button', { name: 'Glossary' }).click();
  // Typed without a click, so the search field must have the focus as soon as the glossary opens.
  // Capitals find "Free float", so case does not matter, and the list form demands exactly one
  // term.
  await page.keyboard.type('FREE');
  await expect(centre(page).getByRole('term')).toHaveText(['Free float · Free slack (Project)']);
  await page.keyboard.type('x');
  await expect(centre(page)).toContainText('No term matches “FREEx”.');

  await centre(page).getByRole('button', { name: 'Course:' }).click();
  // The course has its own navigation, which keys reach too.
  await expect(centre(page).getByRole('button')).toHaveCount(0);
  const course = page.frameLocator('iframe[title="Planning and Controls course"]');
  await expect(course.getByRole('main')).toBeFocused();
  await page.keyboard.press('Tab');
  // Inside the frame, Escape leads to the way back and does not close the centre; Enter then
  // returns to the lessons.
  await page.keyboard.press('Escape');
  await expect(course.getByRole('button', { name: '← Back to Vantrel' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(centre(page).getByRole('heading', { name: 'Learn Vantrel on the live application' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(centre(page)).toBeHidden();
  // Checked after the centre has closed, when the project has the keys again.
  await expect(activities).toHaveText(count);
});

test('keys alone lead through a lesson, also over a dialog', async ({ page }) => {
  const next = cardButton(page, 'Next');
  // Uses focus and Enter in place of a click, so that no mouse is involved in this test.
  const press = async (button: Locator) => {
    await button.focus();
    await page.keyboard.press('Enter');
  };
  await startInP6(page);
  await press(page.getByRole('button', { name: 'Start training mode' }));
  await press(centre(page).getByRole('button', { name: 'Start', exact: true }).first());
  await expect(next).toBeFocused();
  // F6 moves from the card into the window of the project, and Shift+F6 back to the button that
  // was left.
  await page.keyboard.press('F6');
  await expect(page.locator('.p6-window :focus')).toBeVisible();
  await page.keyboard.press('Shift+F6');
  await expect(next).toBeFocused();
  await press(card(page).getByRole('button', { name: 'Minimise' }));
  // The minimised card is a button that shows the step and takes over the focus, so Enter can open
  // it again.
  const pill = page.getByRole('button', { name: /step 1\/12$/ });
  await expect(pill).toBeFocused();

  const help = page.getByRole('dialog', { name: 'Getting started' }).getByRole('article');
  await page.keyboard.press('?');
  await expect(help).toBeFocused();
  // The help dialog does not lock the focus in: Shift+Tab reaches the minimised card, and Tab from
  // the open one leads back to the help.
  await page.keyboard.press('Shift+Tab');
  await expect(pill).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(next).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(help).toBeFocused();
  await page.keyboard.press('Escape');

  await press(card(page).getByRole('button', { name: 'Leave training' }));
  // The focused button vanishes with the card, so the focus has to move on to "Learn".
  await expect(page.getByRole('button', { name: 'Learn' })).toBeFocused();
});
