/*
 * Builds small IFC files in memory and imports them over the sample project, whose 58 links show
 * what an import keeps or leaves alone. The first test follows a good file from its progress
 * messages to the end of its worker. The second sends files that must be refused, compares the
 * saved project before and after, and then imports a sound file to show that no failure lingers.
 */
import { expect, type Page, test } from '@playwright/test';
import { type IfcBox, ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { sampleRegistry } from '../src/interchange/samples/registry';
import { chooseFile, fromFileMenu, projectFile } from './files';
import { failOnPageErrors, press, status } from './screen';

test.beforeEach(failOnPageErrors);
test.slow();

/** Starting the IFC library takes seconds on a slow machine. */
const expectSoon = expect.configure({ timeout: 60_000 });

const importIfc = (page: Page, content: string) =>
  chooseFile(page, { name: 'house.ifc', content }, fromFileMenu(page, 'Import 3D model…'));

const wall: IfcBox = { name: 'Wall', center: [0, 1.5, 0], size: [4, 3, 0.2] };
/**
 * Given as text, so that a test can cut it short or replace a word in it.
 */
const ifcText = async (...boxes: IfcBox[]) => Buffer.from(await ifcFile({ boxes })).toString();

/**
 * Reads the model's name and links from a saved project file, so the comparison covers what is
 * really stored.
 */
async function savedModelParts(page: Page) {
  const { content } = await projectFile(page);
  const { modelFileName, links } = JSON.parse(content.toString());
  return { modelFileName, links };
}

test('an IFC file is loaded with its progress in view, and the links to its elements are kept', async ({ page }) => {
  await page.goto('/');
  await fromFileMenu(page, /^Sample: Small RC/)();
  await expectSoon(status(page)).toContainText('58 links');
  // Progress messages may pass too fast for an ordinary check, so an observer in the page collects
  // them. It has to be at work before the import begins, and its array is fetched at the end.
  const shown = await status(page).evaluateHandle((line) => {
    const texts: string[] = [];
    const everything = { subtree: true, childList: true, characterData: true };
    new MutationObserver(() => texts.push(line.textContent)).observe(line, everything);
    return texts;
  });

  // The twin bears the ID of an element in the sample. Two boxes with that ID count as one
  // element, so three boxes give 2 elements; one link finds its element again, and 58 − 1 = 57 do
  // not.
  const twin = { ...wall, globalId: sampleRegistry.rc.model()[0].element.id };
  await importIfc(page, await ifcText(twin, twin, wall));
  await expectSoon(page.getByRole('dialog')).toContainText('57 of 58 links that belong to Demo model');
  await press(page, 'OK');
  await expectSoon(status(page)).toContainText(/Loaded house\.ifc: 2 elements in \d+\.\d s\. 1 existing link kept\./);
  // The s flag lets the dots run across lines, so this checks the order of the messages as well.
  expect((await shown.jsonValue()).join('\n')).toMatch(
    /Loading house\.ifc….*Opening model….*Reading geometry….*Reading properties for 2 elements…/s,
  );
  await expectSoon.poll(() => page.workers(), { message: 'the reader has given its memory back' }).toEqual([]);
});

test('a file that gives no model ends in one sentence; the open model and its links stay', async ({ page }) => {
  await page.goto('/');
  await fromFileMenu(page, /^Sample: Small RC/)();
  await expectSoon(status(page)).toContainText('58 links');
  const before = await savedModelParts(page);
  const file = await ifcText(wall, wall);
  // Each refusal must leave the sample's counts in the status line, so the next one starts from
  // the same state.
  const expectRefusal = async (content: string, sentence: string) => {
    await importIfc(page, content);
    await expectSoon(status(page)).toContainText(`Model load failed: ${sentence}`);
    await expect(status(page)).toContainText('58 elements · 58 links');
  };

  // The text must contain this mark: without it indexOf gives -1, and only the last character
  // would be cut off.
  await expectRefusal(file.slice(0, file.indexOf('#1001=')), 'The IFC file is cut off before its end.');
  await expectRefusal(file.replace("'IFC4'", "'IFC2X2_FINAL'"), "The file's schema, IFC2X2_FINAL, is not supported.");
  await expectRefusal(await ifcText(), 'The IFC file holds no 3D geometry that can be shown.');
  await page.context().route('**/web-ifc*.wasm', (route) => route.abort());
  await expectRefusal(file, 'The IFC reader could not be started.');
  expect(await savedModelParts(page)).toEqual(before);

  await page.context().unrouteAll();
  await importIfc(page, file);
  // The question comes only after the file has been read, hence the long wait.
  await page.getByRole('button', { name: 'OK' }).click({ timeout: 60_000 });
  await expectSoon(status(page)).toContainText('Loaded house.ifc: 2 elements');
});
