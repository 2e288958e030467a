/*
 * Plays a user who closes, reloads and reopens tabs, and checks which work is offered back in the
 * 'Last session' region. Tabs of one browser context share their storage, so closing a tab and
 * opening another in the same context stands for coming back later. The tests make an edit, wait
 * until its state is known, close the tab, and then judge both whether the browser asked and what
 * the next tab offers. The last test follows what tabs share while they are open together: the
 * clipboard and the progress in the course.
 */
import { type BrowserContext, expect, type Page } from '@playwright/test';
import { LESSONS } from '../learn/content/lessons';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { expectAutosaved, expectUnsavedWork } from './autosaved';
import { courseButton, navigation, passFinal, topBar } from './course-screen';
import { openBuildingInMsp, sheet, startInMsp, taskCell, taskRow, typeCells } from './msp-screen';
import { activityRow, openBuilding, openProject, p6Status, renameActivity, startInP6 } from './p6-screen';
import { failOnPageErrors, holding } from './screen';
import { bridge, officeOf, openBridge, signedIn, test } from './team-server';

const offer = (page: Page) => page.getByRole('region', { name: 'Last session' });
const answer = (page: Page, name: string) => offer(page).getByRole('button', { name }).click();

/**
 * The error watch goes on before start runs, so it is in place while the page loads. The start
 * function chooses the layout or page, and P6 is taken when none is given.
 */
async function openTab(context: BrowserContext, start = startInP6): Promise<Page> {
  const page = await context.newPage();
  failOnPageErrors({ page });
  await start(page);
  return page;
}

/** Closes a tab as its user does, and tells whether the browser has asked. */
async function close(page: Page): Promise<boolean> {
  let isAsked = false;
  // Once a listener is there, it has to answer the dialog itself, or the page stays blocked.
  // Accepting means leaving, so the tab closes whether or not it has asked.
  page.on('dialog', (question) => {
    isAsked = true;
    return question.accept();
  });
  // The wait is set up before the closing, because a close that runs the unload handlers does not
  // itself wait until the page is gone. Without runBeforeUnload those handlers would be skipped
  // and no question could ever show.
  const closed = page.waitForEvent('close');
  await page.close({ runBeforeUnload: true });
  await closed;
  return isAsked;
}

/** Nothing is offered, though there has been time for it: the tab has autosaved what it has opened since. */
async function expectNoOffer(page: Page): Promise<void> {
  // This has a side effect that callers may use: the building stays open in the tab, and the test
  // with the second tab goes on to rename ST-210 there.
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await expectAutosaved(page, 'DEMO-RC');
  await expect(offer(page)).toBeHidden();
}

test('a plan that was typed is offered until it is answered, whatever is opened since', async ({ context }) => {
  let page = await openTab(context, startInMsp);
  await page.getByRole('button', { name: 'start a new one' }).click();
  await typeCells(page, 'Sports hall Enter');
  // Keys go to whatever has the focus, so the task names may be typed only after the sheet has it.
  await expect(sheet(page)).toBeFocused();
  await typeCells(page, 'Clear site Enter', 'Excavate Enter', 'Foundations Enter');
  await expectUnsavedWork(page, true);
  // No question is expected here, though the plan was never saved. The last question of this test
  // comes because a restored plan has not yet been autosaved again.
  expect(await close(page)).toBe(false);

  page = await openTab(context, openBuildingInMsp);
  await expect(offer(page)).toContainText('It holds changes that no place has stored.');
  // The building is now autosaved too, while the older offer stands unanswered. The next tab shows
  // that this has not pushed the typed plan out.
  await expectAutosaved(page, 'DEMO-RC');
  expect(await close(page)).toBe(false);

  page = await openTab(context, startInMsp);
  await expect(offer(page)).toContainText('It holds changes that no place has stored.');
  await answer(page, 'Restore');
  for (const name of ['Clear site', 'Excavate', 'Foundations']) await expect(taskRow(page, name)).toBeVisible();
  // Offers come one after the other: with the plan restored, the region now shows the building
  // that the second tab left behind.
  await expect(offer(page)).toContainText('DEMO-RC, 58 links');
  await answer(page, 'Discard');
  await expect(offer(page)).toBeHidden();

  // It has not been autosaved again, nor has anything else been done with it.
  expect(await close(page)).toBe(true);
  // Restoring alone does not use up the stored plan. The tab was closed before a new autosave, so
  // the same plan must be on offer again, and the discarded building must not come in its place.
  page = await openTab(context, startInMsp);
  await answer(page, 'Restore');
  await expect(taskRow(page, 'Foundations')).toBeVisible();
});

test('a second tab leaves the first its work, and offers nothing when that is loaded again', async ({ context }) => {
  let first = await openTab(context, openBuilding);
  await renameActivity(first, 'ST-210', 'By the first');
  await expectUnsavedWork(first, true);
  const second = await openTab(context);
  // The second tab was opened while the first was alive and holding its edit. After the reload the
  // work must be offered to the first tab, and the second must get nothing.
  await first.reload();
  await expect(offer(first)).toContainText('It holds changes that no place has stored.');
  await expectNoOffer(second);
  await renameActivity(second, 'ST-210', 'By the second');
  await expect(activityRow(second, 'By the second')).toBeVisible();
  await expectUnsavedWork(second, true);
  await Promise.all([close(first), close(second)]);

  // Two tabs may offer the same. What has been answered in one is offered in the other no more.
  first = await openTab(context);
  const third = await openTab(context);
  await expect(offer(third)).toBeVisible();
  // Both works now wait, and the later edit comes first.
  await answer(first, 'Restore');
  await expect(activityRow(first, 'By the second')).toBeVisible();
  // The third tab was opened before the first one answered. By now 'By the second' is taken, so
  // the same button has to bring 'By the first'; an offer that had not followed the other tab
  // would restore the same work twice.
  await answer(third, 'Restore');
  await expect(activityRow(third, 'By the first')).toBeVisible();
  for (const page of [first, third]) await expect(offer(page)).toBeHidden();
});

test('what has just been saved is not offered again as it was before', async ({ context }) => {
  const page = await openTab(context, startInMsp);
  await page.getByRole('button', { name: 'start a new one' }).click();
  await typeCells(page, 'Sports hall Enter');
  await expect(sheet(page)).toBeFocused();
  await typeCells(page, 'Excavate Enter');
  // Enter has moved down a row, so ArrowUp goes back to Excavate and Tab on to its duration.
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Tab');
  await typeCells(page, '5d Enter');
  await expectUnsavedWork(page, true);
  await page.keyboard.press('ArrowUp');
  // The autosave has no time for this edit.
  await page.clock.install();
  await typeCells(page, '25d Enter');
  await expect(taskCell(page, 'Excavate', 'Duration')).toHaveText('25 days');
  // The autosaved copy still has 5 days, the saved project 25. If the save left that copy
  // standing, the new tab at the end would offer the older duration.
  await page.keyboard.press('Control+s');
  await expect(page.locator('.msp-status')).toContainText('(version 1).');
  await expectAutosaved(page, undefined);
  expect(await close(page)).toBe(false);
  await expectNoOffer(await openTab(context));
});

test('who closes the window in the middle of a save is asked, and finds what has not arrived', async ({
  server,
  browser,
}) => {
  const backend = await officeOf(server);
  await backend.saveProject('bridge', bridge());
  let ann = await signedIn(browser, server, 'ann');
  // The context outlives the page that is closed below, so the next page is still signed in and
  // finds the same storage.
  const context = ann.context();
  await openBridge(ann);
  await renameActivity(ann, 'Dig', 'Dig deeper');
  await expectUnsavedWork(ann, true);
  await holding(ann, '**/api/projects/bridge');
  await ann.keyboard.press('Control+s');
  await expect(p6Status(ann)).toContainText('Sending…');
  // The status still says that the save is being sent, so the work has not been confirmed and the
  // browser has to ask.
  expect(await close(ann)).toBe(true);

  ann = await context.newPage();
  await ann.goto(server.url);
  await expect(offer(ann)).toContainText('It holds changes that no place has stored.');
  await answer(ann, 'Restore');
  await expect(activityRow(ann, 'Dig deeper')).toBeVisible();
  await ann.keyboard.press('Control+s');
  await expect(p6Status(ann)).toContainText('Saved BRIDGE to Vantrel Server');
  // An array here must match in length too, so this also proves that the repeated save made no
  // second project.
  expect(await backend.listProjects()).toMatchObject([{ id: 'bridge' }]);
  expect((await backend.getProject('bridge'))!.project.schedule!.activities[0].name).toBe('Dig deeper');
  expect(await close(ann)).toBe(false);
  await context.close();
});

test('what is copied or learnt in one tab is there in the other, and takes nothing back', async ({ context }) => {
  const first = await openTab(context, openBuilding);
  const second = await openTab(context, startInP6);
  await openProject(second, exampleProject({ A: {}, B: {} }));
  await activityRow(first, 'EN-400').click();
  // Shift extends the selection from EN-400 to EN-410, which gives the two activities that the
  // paste reports.
  await activityRow(first, 'EN-410').click({ modifiers: ['Shift'] });
  await first.keyboard.press('Control+c');

  await activityRow(second, 'Activity A').click();
  await second.keyboard.press('Control+v');
  await expect(p6Status(second)).toContainText('Pasted 2 activities with new Activity IDs.');
  await second.keyboard.press('Control+Alt+2');
  await taskCell(second, 'Activity B', 'Task Name').click();
  await second.keyboard.press('Control+v');
  // There is one copy from the paste in the P6 layout and one from the paste in the Project
  // layout. Activities A and B must both remain, as pasting adds rows and replaces none.
  await expect(taskRow(second, 'External Walls Level 1')).toHaveCount(2);
  for (const name of ['Activity A', 'Activity B']) await expect(taskRow(second, name)).toBeVisible();

  // The course stays open in one window while it is finished in another.
  const openCourse = (page: Page) => page.goto('/learn/index.html').then(() => {});
  // The awaits inside the array open the tabs in turn, so the older one is loaded before the newer
  // one starts.
  const [older, newer] = [await openTab(context, openCourse), await openTab(context, openCourse)];
  const lesson = older.getByRole('heading', { level: 1, name: LESSONS[3].t });
  await navigation(older, LESSONS[3].t).click();
  await passFinal(newer);
  await close(newer);

  // The older tab learns of the passed final without a reload, and must not be moved away from the
  // lesson it shows.
  await expect(navigation(older, 'Certificate')).toBeEnabled();
  await expect(lesson).toBeVisible();
  await navigation(older, 'Glossary').click();
  // If the older tab had written its own earlier progress over the shared one when it changed the
  // page, the reload would bring that back and the certificate would be gone.
  await older.reload();
  await navigation(older, 'Certificate').click();
  await expect(older.getByRole('img', { name: 'Certificate of completion' })).toBeVisible();

  const third = await openTab(context, openCourse);
  await navigation(third, 'Progress & settings').click();
  await older.getByLabel('Name for the certificate').fill('Amna Khalil');
  await expect(third.getByLabel('Your name')).toHaveValue('Amna Khalil');
  await courseButton(third, 'Reset progress…').click();
  await courseButton(third, 'Yes, erase everything').click();
  // The older tab still stands on the certificate, so erasing the progress in the third one has to
  // change what it shows at once.
  await expect(older.getByRole('heading', { name: 'Not yet' })).toBeVisible();
  await expect(topBar(older)).toContainText('Lessons read0 / 21');
});
