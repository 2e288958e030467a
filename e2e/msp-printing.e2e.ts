/*
 * Prints several MSP views of a project with sixty chained activities and as many crews, and
 * checks that the pages hold everything without cutting it. The helper at the end opens a view,
 * puts the page into its printing state, measures the wanted elements against the body of their
 * sheet, and restores the screen for the next view. Because it restores that state itself, the
 * views can be printed one after the other in one page.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { openProjectInMsp, ribbonTab } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const codes = Array.from({ length: 60 }, (_, place) => `A${place}`);
const tasks = codes.map((code) => `Activity ${code}`);

test('views without a task sheet are printed whole, on pages that cut nothing', async ({ page }) => {
  await page.addInitScript(() => {
    // Like a browser that comes back from `print` while its dialog is still open.
    window.print = () => window.dispatchEvent(new Event('beforeprint'));
  });
  // The slice starts at A1 while place starts at 0, so the first link is 'A0 FS A1' and the last
  // 'A58 FS A59'.
  const chain = codes.slice(1).map((code, place) => `${codes[place]} FS ${code}`);
  const resources = codes.map((code) => exampleResource(code, { name: `Crew ${code}` }));
  const assignments = codes.map((code) => exampleAssignment(code, code));
  await openProjectInMsp(
    page,
    exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), chain, { resources, assignments }),
  );
  await page.keyboard.press('F9');
  // The helper looks for the view buttons in the ribbon, so the View tab must be open before its
  // first call.
  await ribbonTab(page, 'View').click();

  expect(await printed(page, 'Network Diagram', '.msp-task-box > b')).toEqual(tasks);
  expect(await printed(page, 'Task Usage', '.usage-row.task > th')).toEqual(tasks);
  const crews = resources.map(({ name }) => name);
  expect(await printed(page, 'Resource Usage', '.usage-row.resource > th')).toEqual(crews);
  expect(await printed(page, 'Team Planner', '.msp-team-row:not(.unassigned) > .msp-team-name')).toEqual(crews);
  // Here rows are counted and not compared by name. The helper folds equal texts into one, so the
  // count is that of distinct texts.
  expect(await printed(page, 'Resource Graph', 'tbody tr')).toHaveLength(crews.length);
  expect(await printed(page, 'Calendar', '.msp-week')).toHaveLength(6);
});

/** Prints a view, and gives the texts of some elements on its pages, each of which lies within its page as a whole. */
async function printed(page: Page, view: string, selector: string): Promise<string[]> {
  await page.locator('.msp-ribbon').getByRole('button', { name: view, exact: true }).click();
  await page.keyboard.press('Control+p');
  // The printing class shows that the pages are being laid out. Measuring waits for it and for the
  // print styles, as the sizes on the screen would say nothing about the paper.
  await expect(page.locator('body')).toHaveClass(/printing/);
  await page.emulateMedia({ media: 'print' });
  const found = await page.locator('.paper-sheet').evaluateAll(
    (sheets, wanted) =>
      sheets.flatMap((sheet) => {
        const body = sheet.querySelector('.paper-sheet-body')!.getBoundingClientRect();
        return [...sheet.querySelectorAll(wanted)].map((element) => {
          const { left, top, right, bottom } = element.getBoundingClientRect();
          // One pixel of slack on each side allows for rounded positions.
          const isWhole =
            left >= body.left - 1 && top >= body.top - 1 && right <= body.right + 1 && bottom <= body.bottom + 1;
          return isWhole ? element.textContent! : `cut: ${element.textContent}`;
        });
      }),
    selector,
  );
  await page.emulateMedia({ media: null });
  // The stubbed print reports only the beginning. Its end has to be announced by hand, or the page
  // would stay in its printing state.
  await page.evaluate(() => window.dispatchEvent(new Event('afterprint')));
  await expect(page.locator('body')).not.toHaveClass(/printing/);
  expect(found.filter((text) => text.startsWith('cut'))).toEqual([]);
  // A title repeated on a further page counts once. A Set keeps the order of first appearance, so
  // the callers can compare with their lists in order.
  return [...new Set(found)];
}
