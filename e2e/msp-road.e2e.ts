import { expect, type Page, test } from '@playwright/test';
import { chooseFile, downloadedFile } from './files';
import { keyboardOn } from './hands';
import { sheet, startInMsp, taskCell, taskRow, taskRows, typeCells } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const names = [
  'Clear site',
  'Excavate',
  'Foundations',
  'Slab',
  'Frame',
  'Roof',
  'Facade',
  'Services',
  'Finishes',
  'Hand over',
];
const durations = ['3d', '1w', '2w', '5d', '4w', '2w', '15d', '20d?', '3w', '0'];
const predecessors = ['1', '2FS+1d', '3', '4', '5', '6SS+2w', '7', '8', '9'];

test('a plan is typed, progressed, exported and imported by keyboard alone', async ({ page }) => {
  const { keyboard } = page;
  const press = async (...keys: string[]) => {
    for (const key of keys) await keyboard.press(key);
  };
  const choose = async (...controls: string[]) => {
    for (const name of controls) {
      await goTo(page, name);
      await press('Enter');
    }
  };
  await page.clock.setSystemTime('2026-03-02T09:00');
  await startInMsp(page);
  await choose('start a new one');
  await typeCells(page, 'Sports hall Enter');
  await expect(sheet(page)).toBeFocused();

  await typeCells(page, ...names.map((name) => `${name} Enter`));
  await expect(taskRows(page)).toHaveCount(10);
  await press('Control+ArrowUp', 'Tab');
  await typeCells(page, ...durations.map((duration) => `${duration} Enter`));
  await press('Control+ArrowUp', 'Tab', 'Tab', 'Tab', 'ArrowDown');
  await typeCells(page, ...predecessors.map((text) => `${text} Enter`));
  // The plan ends with its last work, not on the next morning.
  for (const name of ['Finishes', 'Hand over']) {
    await expect(taskCell(page, name, 'Finish')).toHaveText('Thu 23/07/26');
  }
  await press('Control+ArrowUp', 'Tab');
  await typeCells(page, 'Crew Enter', 'Excavator,Driver[50%] Enter');
  await press('Control+ArrowUp', 'Shift+ArrowDown', 'Shift+ArrowDown');
  await choose('Summary');
  await typeCells(page, 'Ground works Enter');

  // A price is given in the other layout, and counts from the next change of the work.
  await press('Control+Alt+1');
  await goTo(page, 'Projects');
  await choose('Resources');
  await keyboardOn(page).goTo(page.getByRole('textbox', { name: 'Price / Unit of Crew' }));
  await keyboard.type('50');
  await press('Control+Alt+2');
  await expect(sheet(page)).toBeFocused();
  await press('Tab');
  await typeCells(page, '4d Enter');
  await press('ArrowUp');
  await choose('50% Complete');
  await expect(taskCell(page, 'Clear site', 'Finish')).toHaveText('Thu 05/03/26');
  // The others follow a moment later.
  await expect(taskCell(page, 'Hand over', 'Finish')).toHaveText('Fri 24/07/26');
  const plan = await rowTexts(page);
  await press('Control+z', 'Control+z');
  await expect(taskCell(page, 'Clear site', 'Duration')).toHaveText('3 days');
  await press('Control+y', 'Control+y');
  await expect.poll(() => rowTexts(page)).toEqual(plan);

  await choose('View', 'Tables ▾', 'Cost');
  await expect(taskRow(page, 'Clear site')).toContainText('1,600.00');
  const costs = await rowTexts(page);
  await choose('File', 'Export');
  const file = await downloadedFile(page, () => choose('Save Project as File: XML'));
  await choose('File', 'New');
  await chooseFile(page, file, () => choose('New from an existing schedule…'));
  await expect(page.getByRole('dialog')).toContainText('Changes that have not been saved are lost');
  await choose('OK');
  await expect(page.getByText('Imported Sports hall (MS Project): 10 tasks')).toBeVisible();
  await expect.poll(() => rowTexts(page)).toEqual(costs);
  await choose('View', 'Tables ▾', 'Entry');
  await expect.poll(() => rowTexts(page)).toEqual(plan);
});

/** Goes to a control by the keys that lead from one to the next, and by the arrows within a bar or a menu. */
async function goTo(page: Page, name: string): Promise<void> {
  const trail = new Set<string>();
  for (let step = 0; step < 150; step++) {
    const { text, key } = await page.evaluate((wanted) => {
      // A tile of the File page has a note below its title.
      const nameOf = (control: HTMLElement) =>
        control.ariaLabel || (control.querySelector('b') ?? control).textContent.trim() || control.title;
      const focused = document.activeElement as HTMLElement;
      const bar = focused.closest('[role=toolbar], [role=menu]');
      const isHere = [...(bar?.querySelectorAll<HTMLElement>('button, [role^=menuitem]') ?? [])].some(
        (one) => nameOf(one) === wanted,
      );
      const along = bar?.ariaOrientation === 'horizontal' ? 'ArrowRight' : 'ArrowDown';
      // In the sheet, Tab goes to the next cell. Beyond the ribbon lie its tabs, and then the rest of the window.
      const on = focused.matches('[role=treegrid]') ? 'F6' : 'Shift+Tab';
      return { text: nameOf(focused), key: isHere ? along : on };
    }, name);
    if (text === name) return;
    trail.add(text);
    await page.keyboard.press(key);
  }
  throw new Error(`No key leads to "${name}", but to ${[...trail].join(', ')}`);
}

/** The rows of the sheet with the texts of their cells. */
async function rowTexts(page: Page): Promise<string[]> {
  const texts = await taskRows(page).allInnerTexts();
  return texts.map((text) => text.replace(/\s*\n\s*/g, ' | '));
}
