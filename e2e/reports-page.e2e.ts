/*
 * Checks the page settings of a dashboard in one pass: spacing, header text and logo. The steps
 * build on one another, since the undo check needs a history holding nothing but the spacing, and
 * the logo checks need a page head that the emptied header has hidden.
 */
import { expect, test } from '@playwright/test';
import { chooseFile } from './files';
import { openBuilding } from './p6-screen';
import { openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('a page is given its spacing in one step of undo, a title, and a logo that is small enough', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { name: 'Notes', widgets: [{ id: 'w', kind: 'text', title: 'Note', w: 4, h: 1 }] });
  const inspector = page.locator('.inspector');
  await inspector.getByText('Page & theme').click();
  const grid = page.locator('.dash-grid');
  const spacing = inspector.getByLabel(/^Spacing/);
  const undo = page.locator('.dash-bar').getByTitle('Undo (Ctrl+Z)');
  // Four presses lead from 12 to 20 in steps of 2, each awaited by its label.
  for (const size of [14, 16, 18, 20]) {
    await spacing.press('ArrowRight');
    await expect(inspector).toContainText(`Spacing ${size}px`);
  }
  await expect(grid).toHaveCSS('gap', '20px');
  await undo.click();
  await expect(grid).toHaveCSS('gap', '12px');
  // Nothing is left to undo, so the four presses made one step.
  await expect(undo).toBeDisabled();

  const head = page.locator('.page-head.not-printed');
  await inspector.getByLabel('Header').fill('{project}');
  await expect(head).toContainText('DEMO-RC – ');
  await inspector.getByLabel('Header').fill('');
  await expect(head).toBeHidden();

  // The click is handed over as a function, so that chooseFile decides when the button is pressed.
  // The button's name depends on whether a logo is set.
  const chooseLogo = (length: number) =>
    chooseFile(page, { name: 'logo.svg', content: svgOf(length), mimeType: 'image/svg+xml' }, () =>
      inspector.getByRole('button', { name: /^(Choose image|Change)…$/ }).click(),
    );
  const refusal = inspector.getByText('That image is too large. Use one under 300 kB.');
  await chooseLogo(350_000);
  await expect(refusal).toBeVisible();
  await expect(head).toBeHidden();
  await chooseLogo(250_000);
  await expect(head.locator('img')).toHaveAttribute('src', /^data:image\/svg/);
  await expect(refusal).toBeHidden();
  await inspector.getByRole('button', { name: 'Remove' }).click();
  await expect(head).toBeHidden();
});

function svgOf(length: number): string {
  // The filler is plain spaces in a comment, so each character is one byte and the drawing stays
  // the same.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"><!--${' '.repeat(length - 79)}--></svg>`;
}
