/*
 * Takes a learner's way through the course in a real browser: lesson, check, level review, final
 * assessment, certificate, and the transfer of progress by file. Further tests look for
 * accessibility barriers, for columns cut off in print and for texts that leave their figures.
 * Progress lives in localStorage, so most tests start by planting a record there. Right answers
 * come from the content modules, which keeps the tests in step with the course.
 */
import { expect, type Page, test } from '@playwright/test';
import { LESSONS } from '../learn/content/lessons';
import { workBreakdown } from '../learn/content/lessons/foundations/work-breakdown';
import type { ChoiceQuestion } from '../learn/content/records';
import { networkByHand } from '../learn/content/reviews/network-by-hand';
import { plainText } from '../learn/pieces/markup';
import { barriers } from './accessibility';
import { answer, courseButton as button, navigation, passFinal, topBar } from './course-screen';
import { chooseFile, downloadedFile } from './files';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/** Opens the course in a browser that holds a record of it. */
async function openCourse(page: Page, record: string): Promise<void> {
  // An init script runs at every load, a reload included. With ??= it fills in the record only
  // where there is none, so progress made or imported during a test survives page.reload().
  await page.addInitScript((text) => {
    localStorage['vantrel.learn.course.v1'] ??= text;
  }, record);
  await page.goto('/learn/index.html');
}

test('a newcomer reads, practises and passes the review of the first level', async ({ page }) => {
  // What an old or broken record holds must not keep anyone from the course.
  await openCourse(page, '{"v":1,"read":null,"ans":{"L1":null},"route":5,"master":{"best":"<b>"}}');

  await test.step('a lesson, with the exercise of its calculator', async () => {
    await button(page, /^Lesson 1\.2/).click();
    await expect(page.getByRole('heading', { name: workBreakdown.t })).toBeVisible();
    const calculator = page.getByRole('region', { name: 'WBS builder' });
    await expect(calculator.getByText('Too coarse.')).toBeVisible();
    // The arrow keys reach the slider only while it has the focus.
    await calculator.getByLabel('Packages per branch').focus();
    for (let more = 0; more < 5; more++) await page.keyboard.press('ArrowRight');
    await expect(calculator.getByText('✓ Exercise done')).toBeVisible();
  });

  await test.step('its question, missed once', async () => {
    const { check } = workBreakdown as { check: ChoiceQuestion };
    // Picks an option that is surely wrong yet within the four: a right answer of 1 gives 2, and 3
    // wraps round to 0.
    await page
      .locator('.opt')
      .nth((check.a + 1) % 4)
      .click();
    await expect(page.getByText('Not right — try once more.')).toBeVisible();
    await answer(page, check);
    await expect(page.locator('.verdict')).toHaveText('Correct on attempt 2.');
    // Labels and values are neighbouring elements, and the text of the page joins them without a
    // space.
    await expect(topBar(page)).toContainText('Lessons read1 / 21Checks1 / 21');
  });

  await test.step('the review of the first level', async () => {
    await navigation(page, 'Level 1 review').click();
    await button(page, 'Start the review').click();
    for (const stage of networkByHand.stages) {
      await expect(page.getByText(plainText(stage.q))).toBeVisible();
      // A stage of a type not named here is only read, and left by the button below.
      if (stage.type === 'mcq' || stage.type === 'calc') {
        await answer(page, stage);
      } else if (stage.type === 'calcs') {
        // All parts are filled in before the single submit, each found by its own label.
        for (const { l, a } of stage.parts) await page.getByLabel(plainText(l), { exact: true }).fill(String(a));
        await button(page, 'Submit all').click();
      }
      // The last right answer counts, whether or not somebody waits for the result.
      if (stage === networkByHand.stages.at(-1)) await expect(topBar(page)).toContainText('Level reviews1 / 4');
      // The last stage has Finish where the others have Next stage, so one pattern serves the
      // whole loop.
      await button(page, /^(Next stage →|Finish)$/).click();
    }
    await expect(page.getByText('Level 1 review completed')).toBeVisible();
  });
});

test('whoever passes the final assessment has a certificate, and takes all progress along', async ({ page }) => {
  const { id } = workBreakdown;
  // One lesson, one check and one level review are planted, so the import further down has a count
  // of 1 to bring back in each of the three places.
  const read = { read: { [id]: true }, ans: { [id]: { tries: 1, ok: true, revealed: false } } };
  const reviewed = { bosses: { [networkByHand.id]: { done: true, hearts: 3, secs: 60 } } };
  await openCourse(page, JSON.stringify({ v: 1, ...read, ...reviewed }));

  await test.step('the final assessment', () => passFinal(page));

  await test.step('the certificate', async () => {
    await button(page, 'Certificate →').click();
    // The markup in the name must come back as plain characters after the export and import below.
    await page.getByLabel('Name for the certificate').fill('Amna <b>Khalil</b>');
    const certificate = await downloadedFile(page, () => button(page, 'Download PNG').click());
    expect(certificate.name).toBe('vantrel-planning-certificate.png');
    // Byte 0 of a PNG signature is not a letter; bytes 1 to 3 spell the name of the format.
    expect(certificate.content.slice(1, 4).toString()).toBe('PNG');
  });

  await test.step('the progress, on another machine', async () => {
    await navigation(page, 'Progress & settings').click();
    const file = await downloadedFile(page, () => button(page, 'Export save').click());
    await button(page, 'Reset progress…').click();
    await button(page, 'Yes, erase everything').click();
    // Seeing the counts at zero first proves that the later 1 / 21 comes from the file and not
    // from progress that was never erased.
    await expect(topBar(page)).toContainText('0 / 21Checks0 / 21');

    await navigation(page, 'Progress & settings').click();
    const importing = () => button(page, 'Import save').click();
    // This file is valid JSON with the expected version but holds text as the result of a drill,
    // so reading it must fail on its contents.
    await chooseFile(page, { name: 'plan.json', content: '{"v":1,"drills":{"DR1":"<img src=x>"}}' }, importing);
    await expect(page.getByText('Could not read that file.')).toBeVisible();
    await chooseFile(page, file, importing);
    await expect(page.getByText('Progress imported.')).toBeVisible();
    // After a reload only what was stored can be shown, so this tells an import that was saved
    // from one that merely reached the screen.
    await page.reload();
    await expect(topBar(page)).toContainText('1 / 21Checks1 / 21Level reviews1 / 4');
    await expect(page.getByLabel('Your name')).toHaveValue('Amna <b>Khalil</b>');
    await expect(navigation(page, 'Certificate')).toBeEnabled();
  });
});

test('neither the course nor the learning centre around it has barriers', async ({ page }) => {
  // A soft expectation notes the failure and goes on, so one run reports the barriers of every
  // view, each under its name.
  const expectNone = async (view: string) => expect.soft(await barriers(page), view).toEqual([]);
  for (const theme of ['light', 'dark']) {
    // localStorage belongs to an origin, so the page has to be open before the setting can be
    // written. The reload then lets the application start with it.
    await page.goto('/');
    await page.evaluate(
      (config) => localStorage.setItem('vantrel.config.v1', config),
      `{"configured":true,"mode":"p6","theme":"${theme}"}`,
    );
    await page.reload();
    await page.getByRole('button', { name: 'Start training mode' }).click();
    await expectNone(`the learning centre, ${theme}`);
  }

  await page.goto('/learn/index.html');
  await expectNone('the map');
  await button(page, /^Spot the Defect/)
    .first()
    .click();
  await button(page, /^Row 1 /).click();
  await expectNone('a defect board');
  for (const view of ['Glossary', 'Progress & settings']) {
    await navigation(page, view).click();
    await expectNone(view);
  }
  await navigation(page, 'Final assessment').click();
  await button(page, 'Start the final assessment').click();
  await expectNone('a question');
  // As wide as a phone, its figures and tables scroll.
  await page.setViewportSize({ width: 390, height: 800 });
  await navigation(page, 'Earned value management').click();
  await page.locator('.opt, .numin').first().click();
  await expectNone('a lesson with its calculator');
});

test('every column of an extract with defects is on the paper', async ({ page }) => {
  await openCourse(page, '{"v":1}');
  await page.emulateMedia({ media: 'print' });
  // What the margins leave of A4.
  const paper = { width: 718, height: 1047 };
  for (const [title, lastColumn] of [
    ['The civil works of a submitted programme', '% complete'],
    ['The first monthly update', 'Resource'],
  ]) {
    // The extract is chosen at desktop width and only then narrowed to the paper, so each round
    // has to widen the window again.
    await page.setViewportSize({ width: 1280, height: 800 });
    await button(page, new RegExp(title)).click();
    await page.setViewportSize(paper);
    // A ratio of 1 asks for the whole header, so a column cut at the edge fails.
    await expect(page.getByRole('columnheader', { name: lastColumn })).toBeInViewport({ ratio: 1 });
    await button(page, 'Back').click();
  }

  // The browser would print one page of the frame in which the learning centre has the course.
  await page.evaluate(() => {
    // A print dialog cannot be seen from a test, so the call leaves a word on the page instead.
    window.print = () => document.body.append('Printed');
  });
  await page.keyboard.press('Control+p');
  await expect(page.getByText('Printed')).toBeVisible();
});

test('the texts of all figures stay within them', async ({ page }) => {
  await page.goto('/learn/index.html');
  // Gathered over all lessons and compared once at the end, so a failure lists every text that
  // sticks out.
  const outside: string[] = [];
  let figures = 0;
  for (const { t } of LESSONS) {
    await navigation(page, t).click();
    await expect(page.getByRole('heading', { level: 1, name: t })).toBeVisible();
    const found = await page.locator('.ig svg').evaluateAll((drawings) =>
      (drawings as SVGSVGElement[]).map((drawing) => {
        const { width, height } = drawing.viewBox.baseVal;
        const texts = [...drawing.querySelectorAll('text')].filter((text) => {
          // The box is in the units of the drawing, like the viewBox, so the size on screen plays
          // no part. In a drawing 100 wide, a text at x 90 with a width of 20 ends at 110 and is
          // reported.
          const box = text.getBBox();
          return box.x < 0 || box.y < 0 || box.x + box.width > width || box.y + box.height > height;
        });
        return texts.map(({ textContent }) => textContent ?? '');
      }),
    );
    figures += found.length;
    outside.push(...found.flat());
  }
  // Without this count, a selector that finds no drawing would leave the list empty and the test
  // would pass.
  expect(figures).toBe(28);
  expect(outside).toEqual([]);
});
