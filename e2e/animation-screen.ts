/*
 * Finds the animation editor and opens it on the small sample building with a fresh animation, as
 * the starting point for tests.
 */
import { expect, type Page } from '@playwright/test';

export const editor = (page: Page) => page.getByRole('region', { name: 'Animation editor' });
export const press = (page: Page, name: string) => editor(page).getByRole('button', { name, exact: true }).click();

/** The small building, with a new animation in the editor. */
export async function openNewAnimation({ page }: { page: Page }): Promise<void> {
  await page.goto('/');
  await page.getByRole('button', { name: /small RC building/ }).click();
  await page
    .locator('.view-tools')
    .getByRole('button', { name: /^Animation/ })
    .click();
  // Seeing the hint first proves that the editor starts without an animation.
  await expect(editor(page)).toContainText('Click New to make an animation of the whole schedule.');
  await press(page, 'New');
}
