/*
 * Drives the file menus in a browser and reads back what the application reports and writes. A
 * test typically feeds a file made from a fixture or sample, waits for the status line, and then
 * checks an exported file, the saved project or the rows on screen. The status line is also what
 * paces the steps, since it changes once an import, export or update is done. Changed inputs are
 * made by text replacement in a known sample, so the expected counts follow from the replacements.
 */
import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { exampleMspXml } from '../src/interchange/mspdi/example-file.fixture';
import { rcSampleXer } from '../src/interchange/samples/rc-schedule';
import { sampleOrder, sampleRegistry } from '../src/interchange/samples/registry';
import { exampleTables, xerText } from '../src/interchange/xer/example-file.fixture';
import { readXerText } from '../src/interchange/xer/read-schedule';
import { chooseFile, downloadedFile, fromFileMenu, fromMenu, projectFile } from './files';
import { activityRows, fromMenu as inP6Menu, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors, row, status, tab } from './screen';

test.beforeEach(failOnPageErrors);
test.beforeEach(({ page }) => page.goto('/'));

/**
 * Only prepares the action: `fromFileMenu` returns a function, which `chooseFile` calls when it is
 * ready for the file. The menu is not opened here.
 */
const importSchedule = (page: Page) => fromFileMenu(page, /^Import schedule/);
const exportAs = (page: Page, entry: string) => downloadedFile(page, fromMenu(page, 'Export', entry));
const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).click();

test('each sample opens from the menu, is scheduled and exported', async ({ page }) => {
  // The samples are opened one after another in the same page, so from the second one on there is
  // a project to be replaced, and a dialog to be answered.
  for (const key of sampleOrder) {
    await fromFileMenu(page, `Sample: ${sampleRegistry[key].label}`)();
    // The last one has been exported, and is to be kept as it was sent.
    if (key !== sampleOrder[0]) await answer(page, 'OK');
    // The text of a sample holds a placeholder for the data date. Only the part before it is
    // compared, as the page shows a real date there.
    const [opened] = sampleRegistry[key].done.split('{datadate}');
    await expect(status(page)).toContainText(opened);
    // F9 may only follow the status of the opened sample; otherwise the schedule that is still
    // open could be calculated instead.
    await page.keyboard.press('F9');
    await expect(status(page)).toContainText('Scheduled: finish');
    expect((await exportAs(page, 'P6 XER')).name).toMatch(/-vantrel\.xer$/);
    await expect(status(page)).toContainText("choose 'Update Existing Project'");
  }
  // The last sample of the order is still open here, which is why the name and the first row are
  // those of DEMO-RC.
  const csv = await exportAs(page, 'CSV (Excel)');
  expect(csv.name).toBe('DEMO-RC.csv');
  // The pattern also fixes the byte order mark at the start and the CRLF line ends. `String`
  // decodes the content as UTF-8 and keeps the mark.
  expect(String(csv.content)).toMatch(/^\ufeffActivity ID,.*\r\nMS-000,Notice to Proceed,1,milestone/);
});

test('a weekly update keeps links, paths, baselines, risks and documents', async ({ page }) => {
  await page.getByRole('button', { name: 'Small RC building' }).click();
  await expect(status(page)).toContainText('58 elements linked to 12 tasks');
  // The saved project serves as a template: registers and a baseline are put into its JSON and it
  // is opened again. The risk and the document point to an activity by its id, 1060, but the
  // baseline by its code, ST-210. The update below changes ids, so the first two must be rewritten
  // and the baseline must not.
  const project = JSON.parse(String((await projectFile(page)).content));
  const risks = [{ id: 'r', activityId: '1060', values: { Name: 'Frost' } }];
  const documents = [{ id: 'd', activityId: null, values: {}, links: { activities: ['1060'] } }];
  const baselines = [{ id: 'b', name: 'Tender', createdAt: '', dataDate: null, dates: { 'ST-210': [1, 2] } }];
  Object.assign(project.schedule, { registers: { risks, documents }, baselines });
  await page.reload();
  await chooseFile(page, { name: 'p.json', content: JSON.stringify(project) }, fromFileMenu(page, /^Open project/));
  await expect(status(page)).toHaveText(
    'Opened project (58 links). Model: Demo model. 58 links match the loaded model. · 58 elements · 58 links',
  );

  // A week later, from another database: other ids, one activity replaced, and the end three days later.
  const content = rcSampleXer()
    .replace(/\t(1[01]\d0)(?=\t)/g, '\t7$1')
    .replace('SW-100\tExcavation', 'SW-101\tTrench')
    .replaceAll('2026-06-19', '2026-06-22')
    .replace('2026-04-20 08:00', '2026-04-27 08:00');
  // The id pattern above leaves the closing tab unconsumed, so two neighbouring columns both
  // match: in "\t1060\t1050\t" the middle tab ends the first id and begins the second, giving
  // 71060 and 71050. As the ids differ now, tasks can only be matched by their codes.
  await chooseFile(page, { name: 'week 2.xer', content }, importSchedule(page));
  // OK takes the file as an update of the open project. Cancel, used at the end of this test,
  // imports it as a schedule of its own.
  await expect(page.getByRole('dialog')).toContainText('13 tasks match');
  await answer(page, 'OK');
  // SW-100 became SW-101, so the link to the old task has no target. That is one of 58 links,
  // which leaves the 57 in the status below. The same replacement accounts for "1 added, 1
  // removed", and the end moved from 19 to 22 June for "+3d".
  await expect(page.getByRole('dialog')).toContainText('The file lacks the tasks of 1 of 58 links.');
  await answer(page, 'OK');
  await expect(status(page)).toContainText(
    'Updated DEMO-RC: 2 changed, 1 added, 1 removed. Finish +3d. 57 links kept, 1 dropped.',
  );
  const check = page.getByRole('complementary');
  await expect(check).toContainText('Data date 20-Apr-26 → 27-Apr-26');
  await expect(check).toContainText('New tasks (need links): SW-101');

  // `toMatchObject` ignores further properties but compares arrays in full, so there must be
  // exactly one path, one risk and one document. The links are many, hence `arrayContaining` for a
  // single one. Each old id has gained a leading 7, for example 1060 to 71060, while `baselines`
  // is expected just as it was put in.
  expect(JSON.parse(String((await projectFile(page)).content))).toMatchObject({
    links: expect.arrayContaining([{ elementId: 'demo-0002', activityId: '71020', profileId: 'install' }]),
    paths: [{ activityId: '71130' }],
    schedule: {
      baselines,
      registers: { risks: [{ activityId: '71060' }], documents: [{ links: { activities: ['71060'] } }] },
    },
  });

  // The same file again, with the other answer: the import still goes ahead, but the report of the
  // last update has to go, because there is no earlier state to compare with.
  await chooseFile(page, { name: 'week 2.xer', content }, importSchedule(page));
  await answer(page, 'Cancel');
  await expect(status(page)).toContainText('Imported DEMO-RC (P6)');
  await expect(check).not.toContainText('Last schedule update');
});

test('a file of Microsoft Project is imported, edited and written back; half of one is refused', async ({ page }) => {
  // The name ends in .txt and the text begins with a byte order mark, so the format has to be
  // recognised by the content.
  await chooseFile(page, { name: 'plant.txt', content: `\ufeff${exampleMspXml}` }, importSchedule(page));
  await expect(status(page)).toContainText('Imported Plant (MS Project): 3 tasks, 2 relationships, 2 resources.');
  await row(page, 'Pour').click();
  await tab(page, 'Task').click();
  // Ω is the one character that the XER export reports. The XML must carry it unchanged, which the
  // import after the reload shows.
  await page.getByLabel('Name', { exact: true }).fill('Pour Ω');
  await exportAs(page, 'P6 XER');
  await expect(status(page)).toHaveText(/^XER exported as a new P6 project\. 1 character that/);
  const written = await exportAs(page, 'MS Project XML');
  expect(written.name).toBe('Plant.xml');

  await page.reload();
  await chooseFile(page, written, importSchedule(page));
  await expect(row(page, 'Pour Ω')).toBeVisible();
  // Without its last 30 characters the XML lacks closing tags. The import has to fail as a whole
  // and leave the open project in place, as the row checked afterwards proves.
  await chooseFile(page, { name: 'a.xml', content: exampleMspXml.slice(0, -30) }, importSchedule(page));
  await expect(status(page)).toContainText('Schedule import failed: The XML in the file is cut off or damaged');
  await expect(row(page, 'Pour Ω')).toBeVisible();
});

test('several open projects are written as one for P6, and stay as they are', async ({ page }) => {
  await startInP6(page);
  // Both projects contain an activity A1000 and differ in name and data date, so merging them
  // meets a duplicate ID and two dates at once.
  const example = (projectCode: string, dataDate: string) =>
    exampleProject({ A1000: { name: `Dig ${projectCode}` } }, [], { projectCode, dataDate: at(dataDate) });
  const projects = [example('BRIDGE', '2026-03-09 08:00'), example('TUNNEL', '2026-03-16 08:00')];
  await openProject(page, mergeProjects(projects.map((schedule) => ({ schedule }))));
  // This menu helper clicks at once, unlike the one for the file menu, so it is wrapped in a
  // function that `downloadedFile` can call.
  const { content } = await downloadedFile(page, () => inP6Menu(page, 'File', 'Export… (XER)'));
  await expect(p6Status(page)).toContainText(
    "XER exported as a new P6 project. Its projects are now one, with no Activity ID twice. The projects' data dates differ: the file has only the latest one.",
  );
  // The application's own reader takes the file apart again. The second A1000 has become A1010,
  // and of 9 and 16 March the later data date was written.
  const written = readXerText(String(content));
  expect([written.dataDate, written.activities.map(({ code, name }) => [code, name])]).toEqual([
    at('2026-03-16 08:00'),
    [
      ['A1000', 'Dig BRIDGE'],
      ['A1010', 'Dig TUNNEL'],
    ],
  ]);
  // Renumbering is for the file only: on screen both activities still carry the ID A1000.
  await expect(activityRows(page).filter({ hasText: 'A1000' })).toHaveCount(2);
  await downloadedFile(page, () => inP6Menu(page, 'File', 'Export… (Microsoft Project XML)'));
  await expect(p6Status(page)).toContainText("as a new project. The projects' data dates differ");
});

test('a baseline is assigned from a file that shares activities with the project', async ({ page }) => {
  // Kept as a function because it is used in two ways: called directly while no project is open,
  // when it must end in a message, and later handed to `chooseFile`.
  const assign = fromFileMenu(page, /^Assign baseline/);
  await assign();
  await expect(status(page)).toHaveText('Open the current schedule first, then assign its baseline.');
  await page.getByRole('button', { name: 'Small RC building' }).click();
  await chooseFile(page, { name: 'plant.xml', content: exampleMspXml }, assign);
  await expect(status(page)).toContainText('No Task IDs in plant.xml match the open project');
  await row(page, 'SW-100').click();
  await tab(page, 'Task').click();
  // An edit that is not yet scheduled. It is there to show that assigning, undoing and redoing a
  // baseline do not touch it.
  await page.getByLabel('Original duration (days)').fill('9');
  // SW-100 is missing from this baseline and SW-099 is missing from the project. That gives 13
  // matches, one task added since and one that no longer exists.
  await chooseFile(
    page,
    { name: 'tender.xer', content: rcSampleXer().replace('SW-100\tExcavation', 'SW-099\tTrench') },
    assign,
  );
  await expect(status(page)).toContainText(
    'Baseline assigned from DEMO-RC (data date 20-Apr-26): 13 tasks matched, 1 added since the baseline has no baseline dates, 1 baseline task no longer exists.',
  );
  await expect(page.locator('.banner'), 'the edit is still to be scheduled').toBeVisible();
  // One undo takes back the baseline alone, so the duration typed before it is still 9.
  await page.keyboard.press('Control+z');
  await expect(status(page)).toContainText('Undid: Assign baseline DEMO-RC');
  await expect(page.getByLabel('Original duration (days)')).toHaveValue('9');
  await page.keyboard.press('Control+y');
  const { schedule } = JSON.parse(String((await projectFile(page)).content));
  // Months count from zero in `Date.UTC`, so this is 6 March 2026, 17:00. Redo has to bring the
  // baseline date back into the saved file.
  expect(schedule.activities[2].baselineFinish).toBe(Date.UTC(2026, 2, 6, 17));
});

test('the exported project of a file is proposed, and its export tells of an amount that cannot be read', async ({
  page,
}) => {
  // BRIDGE is put second but carries the export flag. Accepting the dialog as it stands must
  // therefore give BRIDGE, which a choice by position would not.
  const [bridge, road] = exampleTables.PROJECT;
  // An amount that is not a number does not stop the import. It is reported when the schedule is
  // exported, with the count and the name of the first such expense.
  const PROJCOST = [{ ...exampleTables.PROJCOST[0], target_cost: 'open' }];
  const content = xerText({ ...exampleTables, PROJECT: [road, { ...bridge, export_flag: 'Y' }], PROJCOST });
  await chooseFile(page, { name: 'two projects.xer', content }, importSchedule(page));
  await answer(page, 'OK');
  await expect(status(page)).toContainText('Imported BRIDGE');
  await exportAs(page, 'P6 XER');
  await expect(status(page)).toContainText('1 expense has an amount that cannot be read (first: "Road closure")');
});
