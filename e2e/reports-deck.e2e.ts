/*
 * Exports a dashboard to PowerPoint and looks into the file, which is a zip of XML parts. The
 * texts of the first slide are compared with the cards on the screen, and the media folder with
 * the one picture in the dashboard.
 */
import { expect, test } from '@playwright/test';
import { strFromU8, unzipSync } from 'fflate';
import { downloadedFile } from './files';
import { fromMenu, p6Status, startInP6 } from './p6-screen';
import { card, openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('the slides have the figures that the dashboard shows, and its pictures in a form that all programs know', async ({
  page,
}) => {
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  await expect(p6Status(page)).toContainText('Sample loaded');
  const figures = [
    { kind: 'kpi', title: 'Progress', metric: 'percentComplete', decimals: 1 },
    { kind: 'gauge', title: 'Weighted', metric: 'actualPct' },
    { kind: 'kpi', title: 'End', metric: 'finish' },
  ];
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="10"><rect width="40" height="10"/></svg>';
  // The picture goes in as SVG, so a PNG in the file can only come from a conversion during
  // export.
  const image = `data:image/svg+xml;base64,${btoa(drawing)}`;
  await openDashboard(page, { name: 'Weekly', widgets: [...figures, { kind: 'image', title: 'Logo', image }] });
  await page.getByRole('button', { name: 'Done' }).click();
  const file = await downloadedFile(page, () => page.getByRole('button', { name: 'PowerPoint' }).click());
  expect(file.name).toBe('GIS-220_Weekly.pptx');
  await expect(page.locator('.reports-message')).toContainText('PowerPoint saved');

  const parts = unzipSync(Buffer.from(file.content));
  // Texts are kept in their order in the slide, which the next step relies on.
  const texts = [...strFromU8(parts['ppt/slides/slide1.xml']).matchAll(/<a:t>(.*?)</g)].map(([, text]) => text);
  // On the slide a figure stands directly before its title, so the text one place earlier has to
  // appear in the card of that name.
  for (const { title } of figures) await expect(card(page, title)).toContainText(texts[texts.indexOf(title) - 1]);
  expect(Object.keys(parts).filter((path) => /media\/.+png$/.test(path))).toHaveLength(1);
});
