/*
 * Checks printing by measuring the paper sheets that the page lays out, before any printer is
 * involved. The first two tests print an activity layout and a logic diagram and compare the boxes
 * of rows, bars and footers with those of their sheet. The third goes through the other windows
 * with a shared helper that prints, collects plain data from each sheet and leaves the print state
 * again. Measuring happens under emulated print media, which has to be switched off before the
 * screen is read again. Codes gathered over all pages show that no row is lost or printed twice.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { chooseFile } from './files';
import { dialogButton, fromMenu, openProject, p6Status, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors, keepPrintDialogOpen } from './screen';

test.beforeEach(failOnPageErrors);

/** What can be read on each printed page, and whether all of it lies where it should. */
function readPages(page: Page) {
  // The callback runs in the browser, so only plain data can come back. Elements and the Map stay
  // there, and the codes are spread into an array.
  return page.locator('.paper-sheet').evaluateAll((sheets) =>
    sheets.map((sheet) => {
      const boxOf = (part: Element) => part.getBoundingClientRect();
      // An edge may stick out by less than one pixel, which leaves room for fractions in the
      // layout: with the sheet starting at 0, a part at -0.5 still counts as within, one at -1
      // does not.
      const isWithin = (part: Element, whole: Element) => {
        const [inner, outer] = [boxOf(part), boxOf(whole)];
        const isInWidth = inner.left > outer.left - 1 && inner.right < outer.right + 1;
        return isInWidth && inner.top > outer.top - 1 && inner.bottom < outer.bottom + 1;
      };
      // Keyed by the text of the first cell, so that a bar can find its row through the code on
      // its parent.
      const rows = new Map(
        Array.from(sheet.querySelectorAll('.p6t-row.act'), (row) => [row.firstElementChild!.textContent, row]),
      );
      const bars = Array.from(sheet.querySelectorAll('[data-code] > :is(.p6g-bar, .p6g-ms)'));
      return {
        header: sheet.querySelector('header')!.textContent,
        footer: sheet.querySelector('footer')!.textContent,
        heads: sheet.querySelectorAll('.p6t-th').length,
        years: sheet.querySelectorAll('.tier.top').length,
        ground: getComputedStyle(sheet).backgroundColor,
        codes: [...rows.keys()],
        cutTexts: Array.from(sheet.querySelectorAll('.p6t-td'))
          .filter((cell) => cell.scrollWidth > cell.clientWidth)
          .map((cell) => cell.textContent),
        isWhole: Array.from(sheet.querySelectorAll('.p6t-row, .p6g-row, footer'), (part) => isWithin(part, sheet)),
        areBarsLevel: bars.map((bar) => {
          // A bar whose row is not on the same sheet finds nothing here, and the measuring then
          // throws, so a bar parted from its row fails the test too.
          const row = boxOf(rows.get((bar.parentElement as HTMLElement).dataset.code!)!);
          return boxOf(bar).top > row.top && boxOf(bar).bottom < row.bottom;
        }),
      };
    }),
  );
}

test('a layout is printed on numbered pages of whole rows, with their bars beside them', async ({ page }) => {
  await keepPrintDialogOpen(page);
  await page.addInitScript(() => {
    // The dark theme is set on purpose: the sheets must still come out white, which the check of
    // the ground below demands.
    localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'p6', theme: 'dark' });
  });
  await startInP6(page);
  await fromMenu(page, 'File', /220 kV GIS/);
  await fromMenu(page, 'File', 'Page Setup…');
  await page.getByLabel('Paper size').selectOption('Tabloid');
  await page.getByLabel('Header').fill('{project}, for approval');
  await dialogButton(page, 'Print…').click();
  await expect(p6Status(page)).toContainText('2 pages ready to print.');

  // The print styles decide where things lie, so they must be in force before the sheets are
  // measured.
  await page.emulateMedia({ media: 'print' });
  const pages = await readPages(page);
  expect(pages).toHaveLength(2);
  const header = 'GIS-220 – 220/33 kV GIS Substation, Abu Dhabi (sample project), for approval';
  for (const [place, printed] of pages.entries()) {
    expect(printed).toMatchObject({ header, heads: 8, years: 3, ground: 'rgb(255, 255, 255)', cutTexts: [] });
    expect(printed.footer).toBe(`Data date 19-Oct-26 · Page ${place + 1}`);
    // The set equals {true} only if there was something to measure and no part failed.
    expect(new Set([...printed.isWhole, ...printed.areBarsLevel])).toEqual(new Set([true]));
  }
  const codes = pages.flatMap((printed) => printed.codes);
  expect(new Set(codes).size).toBe(codes.length);
  // Back to the screen styles, to compare the number of printed codes with the count that the
  // window shows.
  await page.emulateMedia({ media: null });
  await expect(page.locator('.p6t-count')).toContainText(`${codes.length} of ${codes.length} activities`);

  // Read as latin1, each byte becomes one character, so a pattern can search the binary file. A
  // MediaBox is in points, 72 to the inch: 1224 / 72 = 17 and 792 / 72 = 11, which is Tabloid
  // lying on its side.
  const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1');
  expect(pdf.match(/\/MediaBox \[.+?\]/g)).toEqual(Array(2).fill('/MediaBox [0 0 1224 792]'));
  await expect(page.locator('.paper-sheet')).toHaveCount(0);
  await expect(page.locator('body')).not.toHaveClass(/printing/);
  // The paper of the next document is its own.
  await expect(page.locator('#print-page')).toHaveAttribute('media', 'not all');
});

test('the logic diagram is printed as a whole, on as many pages as it can be read on', async ({ page }) => {
  await keepPrintDialogOpen(page);
  // All 80 activities share these dates, so their bars overlap in time and cannot follow one
  // another in a line.
  const dates = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const schedule = exampleProject(Object.fromEntries(Array.from({ length: 80 }, (_, place) => [`A${place}`, dates])));
  const content = JSON.stringify({ format: 'vantrel-project', version: 2, schedule });
  await startInP6(page);
  await chooseFile(page, { name: 'rows.json', content }, () => fromMenu(page, 'File', 'Open Project File…'));
  await page.getByRole('button', { name: 'Timescaled Logic Diagram' }).click();
  await page.locator('.p6l-bar').first().waitFor();
  await page.keyboard.press('Control+p');
  await expect(p6Status(page)).toContainText('2 pages ready to print.');
  await page.emulateMedia({ media: 'print' });
  const pages = await page.locator('.paper-sheet').evaluateAll((sheets) =>
    sheets.map((sheet) => {
      const { right } = sheet.getBoundingClientRect();
      // The lower edge of the head is the upper limit for bars, and the upper edge of the footer
      // is the lower one, hence the swapped names.
      const { bottom: top } = sheet.querySelector('.p6l-head')!.getBoundingClientRect();
      const { top: bottom } = sheet.querySelector('footer')!.getBoundingClientRect();
      const boxes = Array.from(sheet.querySelectorAll('.p6l-bar > i'), (bar) => bar.getBoundingClientRect());
      return boxes.map((bar) => bar.top > top && bar.bottom < bottom && bar.right < right);
    }),
  );
  // Exactly 80 values over both pages: a missing bar or one drawn twice fails as surely as one
  // that is cut.
  expect(pages.flat()).toEqual(Array(80).fill(true));
});

test('each window prints what it shows: all rows and whole texts, on light paper', async ({ page }) => {
  await keepPrintDialogOpen(page);
  await page.addInitScript(() => {
    localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'p6', theme: 'dark' });
  });
  const codes = Array.from({ length: 70 }, (_, place) => `A${place}`);
  // Twelve repeats make 467 characters once the last blank is trimmed, enough to show whether a
  // long text is printed whole.
  const notes = 'The crane is late, so the steel waits. '.repeat(12).trim();
  await startInP6(page);
  // Each code from A0 to A69 is used for an activity, a WBS element, a resource, an assignment and
  // an issue, so one list of codes serves to check every window. A0 is the root of the WBS and the
  // parent of all others. Every third issue, from A0 on, carries the long notes, which mixes tall
  // and low rows.
  await openProject(
    page,
    exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), ['A0 FS A1'], {
      wbs: codes.map((code, seq) => ({ id: code, parentId: seq ? 'A0' : null, code, name: `Part ${code}`, seq })),
      resources: codes.map((code) => exampleResource(code, { name: `Crew ${code}` })),
      assignments: codes.map((code) => exampleAssignment(code, code)),
      registers: {
        issues: codes.map((code, place) => ({
          id: code,
          activityId: null,
          values: { 'Issue Name': code, Notes: place % 3 ? 'Solved' : notes },
        })),
      },
    }),
  );

  for (const window of ['WBS', 'Resources', 'Assignments', 'Issues']) {
    await showWindow(page, window);
    const sheets = await printedSheets(page, 'tbody tr');
    expect(sheets.map(({ header }) => header)).toEqual(sheets.map(() => `EX – Example · ${window}`));
    // The first texts of all rows, page after page, must give the codes in their order, so a row
    // that is lost, repeated or moved shows up.
    expect(sheets.flatMap(({ texts }) => texts.map(([first]) => first))).toEqual(codes);
    if (window === 'Issues') expect(sheets[0].texts[0]).toContain(notes);
  }
  await showWindow(page, 'Activities');
  await page.getByRole('button', { name: 'Activity Network', exact: true }).click();
  // The boxes of the network need not be drawn in the order of the codes, so both lists are sorted
  // before they are compared.
  const boxes = (await printedSheets(page, 'svg > g')).flatMap(({ texts }) => texts.map(([code]) => code));
  expect(boxes.toSorted()).toEqual(codes.toSorted());
  await showWindow(page, 'Projects');
  expect(await printedSheets(page, 'tbody tr')).toMatchObject([{ header: 'Projects', footer: 'Page 1' }]);
});

/** Prints the window, and gives what stands on its pages: the texts within some elements, of which none may be cut. */
async function printedSheets(page: Page, selector: string) {
  await page.keyboard.press('Control+p');
  // Pressing the keys does not wait for the pages, so this does before they are measured.
  await expect(page.locator('body')).toHaveClass(/printing/);
  await page.emulateMedia({ media: 'print' });
  // The selector is handed over as an argument, because the callback runs in the browser and
  // cannot see the variables of the test.
  const sheets = await page.locator('.paper-sheet').evaluateAll(
    (all, wanted) =>
      all.map((sheet) => {
        const body = sheet.querySelector('.paper-sheet-body')!.getBoundingClientRect();
        const elements = [...sheet.querySelectorAll(wanted)];
        return {
          header: sheet.querySelector('header')!.textContent,
          footer: sheet.querySelector('footer')!.textContent,
          ground: getComputedStyle(sheet).backgroundColor,
          fields: sheet.querySelectorAll('input, select').length,
          cut: elements.filter((element) => {
            const { right, bottom } = element.getBoundingClientRect();
            return right > body.right + 1 || bottom > body.bottom + 1;
          }).length,
          texts: elements.map((element) => Array.from(element.children, (part) => part.textContent).filter(Boolean)),
        };
      }),
    selector,
  );
  await page.emulateMedia({ media: null });
  // The event that a browser sends when printing ends is sent by hand. The class must be gone
  // before the next call, or its wait would be met by the old pages.
  await page.evaluate(() => window.dispatchEvent(new Event('afterprint')));
  await expect(page.locator('body')).not.toHaveClass(/printing/);
  for (const sheet of sheets) expect(sheet).toMatchObject({ ground: 'rgb(255, 255, 255)', fields: 0, cut: 0 });
  return sheets;
}
