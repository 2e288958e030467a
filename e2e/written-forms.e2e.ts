/*
 * Types dates and numbers into the planning screens and checks that they are read and shown by the
 * settings of the application, not by the language of the browser. The browser runs in German
 * throughout, so a form taken from its locale would show. One test carries values from screen to
 * screen, one changes the date form while screens are in use, and one tries many notations of a
 * number.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { quickBrowserOptions } from '../scripts/chromium.mjs';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { field, message, sheet, taskCell, turnTo } from './msp-screen';
import { activityRow, fromMenu, openBuilding, openProject, p6Status, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors, press } from './screen';

// With this switch, number fields take the language of the page, as they take that of the browser elsewhere.
test.use({
  locale: 'de-DE',
  launchOptions: quickBrowserOptions('--enable-blink-features=LangAttributeAwareFormControlUI'),
});
test.beforeEach(failOnPageErrors);

const project = exampleProject({ A: { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') } }, [], {
  wbs: [{ id: 'w', code: '1', name: 'Hall', parentId: null, seq: 1, originalBudget: 12_500 }],
});

/**
 * Types into whatever has the focus, so the caller must have opened or selected the cell first.
 * Enter commits the text.
 */
async function typeInto(page: Page, text: string): Promise<void> {
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
}

test('a date and a figure mean the same wherever they are typed, in any language of the browser', async ({ page }) => {
  // An init script runs before the scripts of the page itself, so it has to be added before the
  // application opens and reads its preferences.
  await page.addInitScript(() => {
    localStorage['vantrel.p6.prefs.v1'] = '{"dateFormat":"mm/dd/yyyy"}';
  });
  await startInP6(page);
  await openProject(page, project);
  await activityRow(page, 'Activity A').getByText('03/09/2026').dblclick();
  await typeInto(page, '04/06/2026');
  await expect(activityRow(page, 'Activity A')).toContainText('04/06/2026');

  await page.keyboard.press('Control+Alt+2');
  await expect(sheet(page)).toBeVisible();
  // The weekday proves the order of month and day: 6 April 2026 is a Monday, while 4 June would be
  // a Thursday.
  await expect(taskCell(page, 'Activity A', 'Start')).toHaveText('Mon 04/06/26');
  await taskCell(page, 'Activity A', 'Start').click();
  await typeInto(page, '04/07/2026');
  await expect(taskCell(page, 'Activity A', 'Start')).toHaveText('Tue 04/07/26');
  await taskCell(page, 'Activity A', 'Start').click();
  // There is no month 13, so this text must be refused and not quietly read with the day first.
  await typeInto(page, '13/04/2026');
  // The run that the edit before has made due may add to it.
  await expect(message(page)).toContainText('"13/04/2026" is not a date. Type it as mm/dd/yy.');
  await page.keyboard.press('Escape');

  await taskCell(page, 'Activity A', 'Task Name').dblclick();
  await turnTo(page, 'Advanced');
  // Valid with either part as the month, so an exchange of the two would raise no error. Opening
  // the dialog again shows whether the order held.
  await field(page, 'Deadline').fill('05/06/2026');
  await press(page, 'OK');
  await taskCell(page, 'Activity A', 'Task Name').dblclick();
  await turnTo(page, 'Advanced');
  await expect(field(page, 'Deadline')).toHaveValue('05/06/2026');
  await page.keyboard.press('Escape');

  await page.keyboard.press('Control+Alt+1');
  await showWindow(page, 'WBS');
  await page.getByLabel('WBS Name of 1', { exact: true }).click();
  await press(page, 'Budgets…');
  const budget = page.getByLabel('Original budget of 1 Hall');
  // The 12_500 of the fixture, grouped with a comma; German would write 12.500.
  await expect(budget).toHaveValue('12,500');
  await budget.fill('13,500');
  await budget.blur();
  await expect(budget).toHaveValue('13,500');
});

test('when the form of dates is changed, no screen keeps the old one', async ({ page }) => {
  await openBuilding(page);
  const window = page.locator('.p6-window');
  // The radio buttons are found by the sample date that each has as its name, so the argument is a
  // date in the wanted form.
  const choose = async (form: string) => {
    await fromMenu(page, 'Edit', 'User Preferences…');
    await page.getByRole('tab', { name: 'Dates' }).click();
    await page.getByRole('radio', { name: form, exact: true }).check();
    await page.keyboard.press('Escape');
  };
  await activityRow(page, 'Ground Floor Slab').click();
  await page.getByRole('tab', { name: 'Status' }).click();
  await expect(window).toContainText('09-Mar-26 → 20-Mar-26');
  await choose('03/05/2026');
  await expect(p6Status(page)).toContainText(/Data Date: 04\/20\/2026.*\(DD 02\/02\/2026\)/);
  await expect(window).toContainText('03/09/2026 → 03/20/2026');
  // Matches a digit, a month's short name and a digit, as in 09-Mar-26, so a single leftover
  // anywhere in the window fails.
  await expect(window).not.toContainText(/\d-[A-Z][a-z]{2}-\d/);
  await showWindow(page, 'Assignments');
  await expect(window).toContainText('02/13/2026');
  await choose('2026-03-05');
  await expect(window).toContainText('2026-02-13');
  await expect(window).not.toContainText('02/13/2026');
  await fromMenu(page, 'Tools', 'Schedule Log…');
  await expect(page.getByRole('dialog')).toContainText('Data date 2026-04-20');
});

test('nothing that is typed into a number field becomes a thousand times too much or too little', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  await activityRow(page, 'Activity A').click();
  await page.getByRole('tab', { name: 'Status' }).click();
  const fields = page.locator('.p6-lowerbody input[type=number]');
  const percentage = page.locator('.p6-lowerbody input[max="100"]');
  // Goes through the keyboard because `fill` would set the value directly and bypass the reading
  // of separators. Tab leaves the field, so the value returned is the one after the commit. A
  // number field reports it with a decimal point in any language.
  const typed = async (figure: Locator, text: string) => {
    await figure.press('Control+a');
    await page.keyboard.type(text);
    await page.keyboard.press('Tab');
    return figure.inputValue();
  };
  // These must come out alike in both languages. With two kinds of separator, the last one marks
  // the decimals; a repeated one marks thousands. A lone comma before three digits groups
  // thousands, as in 12,500, but before one or four digits it marks decimals. The last case also
  // shows the cut to two places.
  const cases = [
    ['7,5', '7.5'],
    ['7.5', '7.5'],
    ['12,500', '12500'],
    ['1,250.5', '1250.5'],
    ['1.250,5', '1250.5'],
    ['1.250.000', '1250000'],
    ['7,1234', '7.12'],
  ];
  for (const lang of ['en', 'de']) {
    // The browser switch set above makes number fields follow this attribute, so one run covers
    // both languages.
    await page.evaluate((lang) => void Object.assign(document.documentElement, { lang }), lang);
    for (const [text, value] of cases) expect(await typed(fields.first(), text), `${text} in ${lang}`).toBe(value);
    // Where decimals have a comma, thousands have a point.
    expect(await typed(fields.first(), '12.500')).toBe(lang === 'de' ? '12500' : '12.5');
    await page.locator('.p6-lowerbody').getByLabel('Status').selectOption('in-progress');
    // The field ends at 100, so 12,125 can only mean a little over twelve here. The pattern leaves
    // open how many decimals are kept.
    expect(await typed(percentage, '12,125')).toMatch(/^12\.1/);
  }
});
