import type { Page } from '@playwright/test';
import { againstSmall, openTable } from './activity-table';
import type { Subject } from './measure';

/** What scrolling the timescaled logic diagram costs the browser. Every step brings rows into view that were not drawn. */
export const diagramSubjects: Subject[] = [
  againstSmall(
    'logic diagram: scrolling by ten rows',
    (page, step) => page.mouse.wheel(0, step % 10 < 5 ? 300 : -300),
    undefined,
    openDiagram,
  ),
];

async function openDiagram(page: Page, xer: string): Promise<void> {
  await openTable(page, xer);
  await page.getByRole('button', { name: 'Timescaled Logic Diagram' }).click();
  await page.getByRole('listbox', { name: 'Timescaled logic diagram' }).hover();
}
