import { expect, type Locator, type Page } from '@playwright/test';
import { activityRow, activityRows, fromMenu } from './p6-screen';

/** The ways in which a planner works the P6 layout. Words and numbers are typed with either. */
interface Hand {
  menu: (title: string, entry: string) => Promise<void>;
  /** An entry of the Edit menu, or its keys. */
  edit: (entry: string | RegExp, keys: string) => Promise<void>;
  press: (button: Locator) => Promise<void>;
  /** Puts the focus on a control; what is typed then takes the place of a field's text. */
  goTo: (control: Locator) => Promise<void>;
  choose: (select: Locator, label: string) => Promise<void>;
  /** Selects a number of rows, from that of an Activity ID down. */
  selectRows: (code: string, count: number) => Promise<void>;
  /** Puts the focus on the cell of an Activity ID in the column at a place. */
  goToCell: (code: string, column: number) => Promise<void>;
  openCell: (code: string, column: number) => Promise<void>;
  /** Ends the edit of a cell, keeping what was typed. */
  leaveCell: () => Promise<void>;
  /** Moves a bar on by two working days within a week, on the timescale of days. */
  moveBar: (code: string) => Promise<void>;
}

export function mouseOn(page: Page): Hand {
  const cell = (code: string, column: number) => activityRow(page, code).locator('.p6t-td').nth(column);
  return {
    menu: (title, entry) => fromMenu(page, title, entry),
    edit: (entry) => fromMenu(page, 'Edit', entry),
    press: (button) => button.click(),
    goTo: (control) => control.click({ clickCount: 3 }),
    choose: async (select, label) => void (await select.selectOption({ label })),
    selectRows: async (code, count) => {
      await cell(code, 0).click();
      const last = activityRow(page, code).locator(`xpath=following-sibling::*[${count - 1}]`);
      await last.click({ modifiers: ['Shift'] });
    },
    goToCell: (code, column) => cell(code, column).click(),
    openCell: (code, column) => cell(code, column).dblclick(),
    leaveCell: () => page.locator('.p6t-count').click(),
    moveBar: async (code) => {
      const bar = page.locator(`.p6g-row[data-code="${code}"] .p6g-bar.remaining`);
      await bar.hover();
      const { x, y, width, height } = (await bar.boundingBox())!;
      await page.mouse.down();
      await page.mouse.move(x + width / 2 + 2 * 22, y + height / 2, { steps: 3 });
      await page.mouse.up();
    },
  };
}

export function keyboardOn(page: Page): Hand {
  const { keyboard } = page;
  const hasFocus = (control: Locator) => control.evaluate((element) => element === document.activeElement);
  const pressUntil = async (key: string, isThere: () => Promise<boolean>) => {
    for (let presses = 0; !(await isThere()); presses++) {
      expect(presses, `${key} leads there`).toBeLessThan(80);
      await keyboard.press(key);
    }
  };
  const tabTo = async (control: Locator) => {
    const liesBefore = await control.evaluate(
      (element) => element.compareDocumentPosition(document.activeElement!) & Node.DOCUMENT_POSITION_FOLLOWING,
    );
    // A table of fields is one stop: the arrows lead to the cell, and Enter into it.
    const cell = control.locator('xpath=ancestor::td[ancestor::table[@role="grid"]]');
    const table = control.locator('xpath=ancestor::table[@role="grid"]');
    const isInTable = (await table.count()) > 0;
    const holdsFocus = (part: Locator) => part.evaluate((element) => element.contains(document.activeElement));
    await pressUntil(liesBefore ? 'Shift+Tab' : 'Tab', () => (isInTable ? holdsFocus(table) : hasFocus(control)));
    if (!isInTable || (await hasFocus(control))) return;
    await keyboard.press('Control+Home');
    await pressUntil('ArrowDown', () => holdsFocus(cell.locator('xpath=..')));
    await pressUntil('ArrowRight', () => holdsFocus(cell));
    if (!(await hasFocus(control))) await keyboard.press('Enter');
  };
  const goToRow = async (code: string) => {
    await tabTo(page.locator('.p6t'));
    await keyboard.press('Home');
    const focusRow = activityRows(page).and(page.locator('.focus'));
    await pressUntil('ArrowDown', async () => (await focusRow.innerText()).includes(code));
  };
  const goToCell = async (code: string, column: number) => {
    await goToRow(code);
    const cells = activityRow(page, code).locator('.p6t-td');
    const focusPlace = () => cells.evaluateAll((all) => all.findIndex((cell) => cell.matches('.cellfocus')));
    await pressUntil(
      (await focusPlace()) > column ? 'ArrowLeft' : 'ArrowRight',
      async () => (await focusPlace()) === column,
    );
  };
  return {
    menu: async (title, entry) => {
      const titles = page.getByRole('menubar');
      await tabTo(titles.getByRole('menuitem').first());
      await pressUntil('ArrowRight', () => hasFocus(titles.getByRole('menuitem', { name: title, exact: true })));
      await keyboard.press('Enter');
      await pressUntil('ArrowDown', () => hasFocus(page.getByRole('menuitem', { name: entry, exact: true })));
      await keyboard.press('Enter');
    },
    edit: (_, keys) => keyboard.press(keys),
    press: async (button) => {
      await tabTo(button);
      await keyboard.press('Space');
    },
    goTo: tabTo,
    choose: async (select, label) => {
      await tabTo(select);
      await keyboard.press('Home');
      await pressUntil('ArrowDown', async () => (await select.locator(':checked').textContent()) === label);
    },
    selectRows: async (code, count) => {
      await goToRow(code);
      for (let row = 1; row < count; row++) await keyboard.press('Shift+ArrowDown');
    },
    goToCell,
    openCell: async (code, column) => {
      await goToCell(code, column);
      await keyboard.press('F2');
    },
    leaveCell: () => keyboard.press('Enter'),
    moveBar: async (code) => {
      await goToRow(code);
      await keyboard.press('Control+ArrowRight');
      await keyboard.press('Control+ArrowRight');
    },
  };
}
