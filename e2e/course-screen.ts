/*
 * Shared steps for tests of the course: finders for its buttons, navigation and top bar, and
 * helpers that answer questions out of the course's own content. The walk through the final
 * assessment reads each question off the page, looks it up in the bank and hands it on to be
 * answered.
 */
import { expect, type Page } from '@playwright/test';
import { MASTER } from '../learn/content/final-bank';
import type { ChoiceQuestion, NumberQuestion } from '../learn/content/records';
import { plainText } from '../learn/pieces/markup';

export const courseButton = (page: Page, name: string | RegExp) => page.getByRole('main').getByRole('button', { name });
export const navigation = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Main navigation' }).getByRole('button', { name });
export const topBar = (page: Page) => page.getByRole('banner').first();

export async function answer(page: Page, question: ChoiceQuestion | NumberQuestion): Promise<void> {
  if (question.type === 'mcq') {
    await page.locator('.opt').nth(question.a).click();
  } else {
    await page.getByLabel('Answer', { exact: true }).fill(String(question.a));
    await courseButton(page, 'Submit').click();
  }
}

/** Passes the final assessment without a miss. */
export async function passFinal(page: Page): Promise<void> {
  await navigation(page, 'Final assessment').click();
  await courseButton(page, 'Start the final assessment').click();
  for (let asked = 1; asked <= 30; asked++) {
    // Waiting for the number first keeps the text of the previous question from being read again.
    await expect(page.getByText(`Question ${asked} of 30`)).toBeVisible();
    const text = await page.locator('.question').textContent();
    // The visible text is the only key into the bank, so the order of questions does not matter.
    await answer(page, MASTER.find(({ q }) => plainText(q) === text)!);
  }
  await expect(page.getByText('You scored 30 of 30')).toBeVisible();
}
