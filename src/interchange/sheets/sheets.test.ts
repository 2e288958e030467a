/*
 * Sends schedules out to workbooks and CSV files and back in again, and checks that a file nobody
 * has edited changes nothing. exported runs the writer and joins its bytes; imported runs the
 * reader and feeds its header, its rows and its way of writing decimals to the importer. Files of
 * other programs are built with exceljs through foreign or spelled out as text. Display settings
 * are shared by the whole process, so tests set them before they write or read, and a hook puts
 * the defaults back after each test.
 */
import { Workbook } from 'exceljs';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { afterEach, describe, expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { columnsById, columnsFor } from '../../core/fields/columns';
import { applyDisplayPrefs, defaultDisplayPrefs } from '../../core/fields/display';
import { importActivityRowsInSteps } from '../../core/fields/import-cells';
import { mergeProjects } from '../../core/merged-projects/merge';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { writeScheduleCsv } from '../csv';
import { buildSampleProject, sampleOrder } from '../samples/registry';
import { exportedColumns, writeActivityWorkbookInSteps } from './activity-workbook';
import { readSpreadsheetInSteps } from './read-spreadsheet';

const zone = process.env.TZ;
afterEach(() => {
  process.env.TZ = zone;
  applyDisplayPrefs(defaultDisplayPrefs);
});

/** The bytes of a workbook with all columns of a project, or with some. */
function exported(schedule: Schedule, columns = columnsFor(schedule)): Uint8Array {
  const parts: Uint8Array[] = [];
  resultOf(writeActivityWorkbookInSteps(schedule, columns, schedule.activities, (part) => parts.push(part)));
  // Of its own: the buffers that Node makes of little share one.
  return new Uint8Array(Buffer.concat(parts));
}

/**
 * Reads a file by its name and bytes and imports it into the given schedule, adding activities it
 * does not know. The reader finds out whether decimals have commas, and that must reach the
 * importer, which has to make sense of texts such as 2,5.
 */
function imported(schedule: Schedule, bytes: Uint8Array, name = 'plan.xlsx') {
  const { header, rows, hasDecimalCommas } = resultOf(readSpreadsheetInSteps(name, bytes));
  return resultOf(importActivityRowsInSteps(schedule, header, rows, { addNew: true, hasDecimalCommas }));
}

/**
 * Some of these would come back changed if they were typed into a cell rather than stored as text:
 * as a formula, a number without its leading zero, a date or an error. _x000D_ is how the xlsx
 * format escapes a carriage return, so as a plain text it needs an escape itself.
 */
const texts = ['=1+1', ' two\r\nlines\tand\vmore ', '_x000D_', '<b>&"\'', '0100', '05-Mar-26', '#REF!', 'Ω 🔴', "'-5"];

/** What spreadsheets like to make something else of. */
const awkward = exampleProject(
  {
    ...Object.fromEntries(
      texts.map((text) => {
        // The same names serve for codes and for user fields, and Start is the title of a built-in
        // column as well, so columns must be told apart by more than the bare name.
        const fields = { Area: text, Start: text, Note: text };
        // The text is the key of the activity too, so it also has to come back as an Activity ID.
        return [text, { name: text, notes: text, codes: fields, userFields: fields }];
      }),
    ),
    late: { status: 'in-progress', percentComplete: 0.5, actualStart: at('2026-03-09 00:00'), hours: 7.123456 },
    old: {
      start: at('1999-12-31 23:59'),
      finish: at('2026-03-29 02:30'),
      userFields: { Light: 'Red', Day: '2026-03-09' },
    },
    done: {
      status: 'complete',
      percentComplete: 99.96,
      constraint: { type: 'start-on', date: at('2026-10-25 00:00') },
    },
  },
  [],
  {
    udfDefs: [
      { name: 'Light', type: 'indicator' },
      { name: 'Day', type: 'date' },
      { name: 'Cost', type: 'cost', formula: '[Original Duration] * 1.5' },
      {
        name: 'Risk',
        type: 'indicator',
        indicatorRule: { field: 'Original Duration', rules: [{ op: '<', value: 9, color: 'Blue' }] },
      },
    ],
  },
);

/**
 * What an import reports when it finds nothing to do. The tests add the schedule that they expect.
 */
const untouched = { updated: 0, added: 0, changes: 0, skipped: [], unknownColumns: [], unreadable: [] };

describe('a workbook that nobody has edited changes nothing', () => {
  test.each([
    ['UTC', {}],
    // At midnight of some days, the clock jumps.
    ['America/Santiago', { durationUnit: 'h', decimals: 0, dateFormat: 'dd/mm/yyyy' }],
    ['Africa/Cairo', { decimals: 2, dateFormat: 'mm/dd/yyyy', showTime: true, currency: '€' }],
    ['Pacific/Auckland', { decimals: 6, dateFormat: 'yyyy-mm-dd' }],
  ] as const)('%s, %o', (timeZone, prefs) => {
    process.env.TZ = timeZone;
    // Makes sure that the process has taken on the zone, as the case could otherwise pass without
    // testing it.
    expect(Intl.DateTimeFormat().resolvedOptions().timeZone).toBe(timeZone);
    applyDisplayPrefs(prefs);
    const samples = sampleOrder.map((key) => buildSampleProject(key).schedule!);
    for (const schedule of [awkward, ...samples]) {
      const result = imported(schedule, exported(schedule));
      expect(result).toEqual({ ...untouched, schedule });
      // Equal content is not enough: the very same object has to come back, which shows that the
      // import made no new schedule.
      expect(result.schedule).toBe(schedule);
    }
  });
});

test('neither does the plain CSV export, which names choices by the values that are stored for them', () => {
  // A third of 100 hours has no exact decimal form, and the two codes share their names with
  // fields of an activity.
  const named = exampleProject({ A: { hours: 100 / 3, codes: { Status: 'Hold', Type: 'Civil' } } });
  for (const schedule of [buildSampleProject('gis').schedule!, named]) {
    const csv = Buffer.from(writeScheduleCsv(schedule));
    // One file is read under both units, so the meaning of its durations must not depend on the
    // setting.
    for (const durationUnit of ['d', 'h'] as const) {
      applyDisplayPrefs({ durationUnit });
      const result = imported(schedule, csv, 'plan.csv');
      expect(result).toEqual({ ...untouched, schedule });
    }
  }
});

test('a workbook means the same to whoever is shown other units, decimals and dates', () => {
  const schedule = buildSampleProject('gis').schedule!;
  // Written under the default settings and read under others below; the second file goes the other
  // way round.
  const inDays = exported(schedule);
  applyDisplayPrefs({ durationUnit: 'h', decimals: 0, dateFormat: 'mm/dd/yyyy' });
  const inHours = exported(schedule);
  expect(imported(schedule, inDays)).toEqual({ ...untouched, schedule });
  applyDisplayPrefs(defaultDisplayPrefs);
  expect(imported(schedule, inHours)).toEqual({ ...untouched, schedule });
  // What names its unit has it, also where Excel has saved it as a text.
  const task = schedule.activities.find(({ type, status }) => type === 'task' && status === 'not-started')!;
  // 2,5d means 2.5 days, which at 8 hours each are 20 hours, although the display is set to hours.
  // The semicolons leave the comma free for the decimal.
  const typed = Buffer.from(`Activity ID;Original Duration\n${task.code};2,5d`);
  applyDisplayPrefs({ durationUnit: 'h' });
  const { activities } = imported(schedule, typed, 'plan.csv').schedule;
  expect(activities.find(({ id }) => id === task.id)!.originalDurationHours).toBe(20);
});

test('who adds up an exported table is told which activities are inactive, and can change that there', () => {
  const schedule = exampleProject({ A: {}, B: { inactive: true } });
  // No columns are chosen for the workbook, so it has just what exportedColumns adds by itself.
  const tables = [
    imported(schedule, exported(schedule, exportedColumns(schedule, []))),
    imported(schedule, Buffer.from(writeScheduleCsv(schedule)), 'plan.csv'),
  ];
  for (const table of tables) expect(table.schedule).toBe(schedule);
  // Splits at bare commas with no regard to quotes, which suits only a project whose cells contain
  // no commas.
  const [header, ...rows] = writeScheduleCsv(schedule)
    .split('\r\n')
    .map((line) => line.split(','));
  const active = header.indexOf('Active');
  expect(rows.map((row) => row[active])).toEqual(['Yes', 'No']);
  const edited = resultOf(
    importActivityRowsInSteps(
      schedule,
      ['Activity ID', 'Active'],
      [
        ['A', 'no'],
        ['B', 'Yes'],
      ],
      { addNew: false },
    ),
  );
  // An active activity may lack the field, so a missing one counts as false.
  expect(edited.schedule.activities.map(({ inactive = false }) => inactive)).toEqual([true, false]);
  // With an inactive activity the column comes unasked. The merged projects further down have
  // none, and their header has no such title.
  expect(exportedColumns(schedule, []).map(({ id }) => id)).toContain('active');
});

test('another program finds titles, dates and numbers as they should be, and its copy changes nothing', async () => {
  const workbook = new Workbook();
  await workbook.xlsx.load(exported(awkward).buffer as ArrayBuffer);
  const [sheet] = workbook.worksheets;
  // Values of rows and columns begin at index 1 in exceljs, so indexOf gives the number of the
  // column here and of the row below.
  const column = (title: string) => (sheet.getRow(1).values as string[]).indexOf(title);
  const cell = (code: string, title: string) =>
    sheet.getRow((sheet.getColumn(1).values as string[]).indexOf(code)).getCell(column(title));
  expect([workbook.creator, sheet.name, sheet.views[0].state]).toEqual(['Vantrel 4D', 'TASK', 'frozen']);
  expect([sheet.getColumn(2).width, sheet.getCell('B1').font.bold]).toEqual([33, true]);
  // exceljs gives a formula as an object, so the plain string shows that the cell holds a text.
  expect(cell('=1+1', 'Activity Name').value).toBe('=1+1');
  expect(cell('late', 'Schedule % Complete (progress)').value).toBe(0.5);
  // exceljs gives dates in UTC. The minutes are still in the value, though the format shows only
  // the day.
  expect(cell('old', 'Start')).toMatchObject({ value: new Date('1999-12-31T23:59Z'), numFmt: 'dd-mmm-yy' });
  // Saved again by exceljs, the file is that library's own work, and the reader must get the same
  // from it.
  const copy = new Uint8Array(await workbook.xlsx.writeBuffer());
  expect(imported(awkward, copy)).toEqual({ ...untouched, schedule: awkward });
});

test('activities of several open projects that share an Activity ID are told apart', () => {
  const wbs = [{ id: 'w', parentId: null, code: '1', name: 'Walls', seq: 0 }];
  // Both projects have an activity A under an element with the same ID and code, so the project
  // code is what tells them apart.
  const members = ['ONE', 'TWO'].map((projectCode) => ({
    schedule: exampleProject({ A: { wbsId: 'w' } }, [], { projectCode, wbs }),
  }));
  const merged = mergeProjects(members);
  const name = columnsById(merged).get('name')!;
  // Only the name is asked for; the two columns that identify a row are put before it.
  const columns = exportedColumns(merged, [name]);
  const { header, rows } = resultOf(readSpreadsheetInSteps('a.xlsx', exported(merged, columns)));
  expect(header).toEqual(['Activity ID', 'Project ID', 'Activity Name']);
  // Row 1 is the A of TWO, as the rows follow the order of the members.
  rows[1][2] = 'Roof';
  const { schedule, updated } = resultOf(importActivityRowsInSteps(merged, header, rows, { addNew: false }));
  expect([updated, schedule.activities.map((activity) => activity.name)]).toEqual([1, ['Activity A', 'Roof']]);
  // Alone, its element is called "1", and together "ONE.1".
  const ofOne = exported(members[0].schedule, exportedColumns(merged, columnsFor(merged)));
  expect(imported(merged, ofOne).unreadable).toEqual([]);
  // A list of both says nothing of the one by the rows of the other.
  const alone = members[0].schedule;
  const news = [...rows, ['N', 'one', 'Gable', 'ONE.1'], ['M', 'TWO', 'Ridge', 'TWO.1']];
  const own = resultOf(importActivityRowsInSteps(alone, [...header, 'WBS'], news, { addNew: true }));
  // A and M of TWO are skipped and the A of ONE stays as it is. N is added: "one" matches ONE in
  // spite of its small letters, and ONE.1 finds the element that is just 1 here.
  expect([own.updated, own.skipped, own.unreadable]).toEqual([0, ['A', 'M'], []]);
  expect(own.schedule.activities.map((one) => [one.name, one.wbsId])).toEqual([
    ['Activity A', 'w'],
    ['Gable', 'w'],
  ]);
});

/** A workbook of another program, with what is done to its sheets. */
async function foreign(build: (workbook: Workbook) => void): Promise<Uint8Array> {
  const workbook = new Workbook();
  build(workbook);
  return new Uint8Array(await workbook.xlsx.writeBuffer());
}

test('the activities are found behind other sheets and under other rows', async () => {
  const bytes = await foreign((workbook) => {
    workbook.addWorksheet('Summary').addRow(['Weekly report']);
    const sheet = workbook.addWorksheet('Site 3');
    // A report title and a blank row come before two rows of titles. Activity ID covers both,
    // while Dates spans Start and Finish, which are the titles that count.
    sheet.addRows([['Weekly report'], [], ['Activity\nID', 'Dates', 'Dates'], [null, 'Start', 'Finish', ' ', 'Area']]);
    sheet.mergeCells('A3:A4');
    sheet.mergeCells('B3:C3');
    // They become rows 5 to 7, of which the blank row 6 is dropped in the result.
    sheet.addRows([
      ['A', '5-Mar-26', null, 'x', 'North'],
      [],
      ['B', { formula: 'B5', result: new Date('2026-03-09T07:30Z') }],
    ]);
    // North stands in the first cell of this merged block and has to reach B in row 7 as well.
    sheet.mergeCells('E5:E7');
  });
  // The line break in Activity ID becomes a space, a blank title keeps its column, and the formula
  // gives its stored result.
  expect(resultOf(readSpreadsheetInSteps('a.xlsx', bytes))).toMatchObject({
    header: ['Activity ID', 'Start', 'Finish', '', 'Area'],
    rows: [
      ['A', '5-Mar-26', null, 'x', 'North'],
      ['B', new Date('2026-03-09T07:30Z'), null, undefined, 'North'],
    ],
  });
});

test('cells of every kind are read as they show, and what has no result changes nothing', async () => {
  const project = exampleProject({ A: { codes: { Area: 'North' } }, B: {}, C: {}, D: {} });
  const bytes = await foreign((workbook) => {
    const sheet = workbook.addWorksheet('Activities');
    // Area comes twice: the first column counts, and the second is reported as repeated.
    sheet.addRow(['code', 'Activity Name', 'Original Duration', 'Area', 'Schedule % Complete', 'Area']);
    // The runs of rich text are joined. The text 7,5 is not taken for a number here, so A keeps
    // its 40 hours, and the empty Area clears North.
    sheet.addRow(['A', { richText: [{ text: 'Pour ' }, { text: 'slab', font: { bold: true } }] }, '7,5', '', 0, 'x']);
    // A link counts as its text, and 12 days of 8 hours make 96.
    sheet.addRow(['B', { text: 'Cure', hyperlink: 'https://example.com' }, { formula: '2*6', result: 12 }, 7, 1]);
    // The error and the formula without a stored result leave name and duration as they were, and
    // both are reported.
    sheet.addRow(['C', { formula: 'A1', result: { error: '#REF!' } }, { formula: 'B2' }, true, 0.25]);
    sheet.addRow(['D', '#N/A', 3, new Date('2026-03-09T00:00Z'), 'none']);
    sheet.getCell('E3').numFmt = '0%';
    sheet.getCell('C5').numFmt = '0.0\\ "days"';
  });
  const { schedule, unreadable, unknownColumns } = imported(project, bytes);
  expect(
    schedule.activities.map(({ name, originalDurationHours, codes, percentComplete }) =>
      [name, originalDurationHours, codes.Area, percentComplete].join(', '),
    ),
  ).toEqual(['Pour slab, 40, , 0', 'Cure, 96, 7, 100', 'Activity C, 40, true, 25', 'Activity D, 24, 2026-03-09, 0']);
  expect(unreadable).toEqual([
    'A, Original Duration: 7,5',
    'C, Activity Name: #REF!',
    'C, Original Duration: #NOT CALCULATED!',
    'D, Activity Name: #N/A',
    'D, Schedule % Complete: none',
  ]);
  expect(unknownColumns).toEqual(['Area (repeated)']);
});

test('a workbook of P6 has two rows of titles, the second with the units of the cells', async () => {
  const project = exampleProject({ A: {}, B: {}, C: {}, D: {} });
  const bytes = await foreign((workbook) => {
    const sheet = workbook.addWorksheet('TASK');
    sheet.addRow(['task_code', 'target_drtn_hr_cnt', 'remain_drtn_hr_cnt', 'complete_pct', 'act_start_date']);
    sheet.addRow([
      'Activity ID',
      'Original Duration(d)',
      'Remaining Duration(h)',
      'Activity % Complete(%)',
      'Actual Start',
    ]);
    // The units in the titles decide: 10 days become 80 hours, while 40 is taken as hours already.
    // 2/3/2026 is read with the month first, as 3 February, and a date without a time gets 08:00.
    sheet.addRows([
      ['A', 10, 40, 50, '2/3/2026 8:00:00 AM'],
      ['B', 5, 40, 0.5, 'Tue 1/13/26'],
      ['C', 5, 20, 0.5, new Date('2026-02-03T13:00Z')],
      ['D', 5, 40, 0],
    ]);
    // Row 5 is C, after two rows of titles. Its 0.5 shows as 50%, while the 0.5 of B has no such
    // format and stays half a percent.
    sheet.getCell('D5').numFmt = '0%';
  });
  const { schedule, updated, unknownColumns } = imported(project, bytes);
  // D is not counted, as its cells say what it already has.
  expect([updated, unknownColumns]).toEqual([3, []]);
  expect(schedule.activities).toMatchObject([
    { originalDurationHours: 80, remainingDurationHours: 40, percentComplete: 50, actualStart: at('2026-02-03 08:00') },
    { originalDurationHours: 40, percentComplete: 0.5, actualStart: at('2026-01-13 08:00') },
    { remainingDurationHours: 20, percentComplete: 50, actualStart: at('2026-02-03 13:00') },
    { status: 'not-started' },
  ]);
});

test('only a table of ours tells the progress as "Schedule % Complete": in P6, that is what should be done by now', async () => {
  const project = exampleProject({ A: {} });
  const shown = ['code', 'pct'].map((id) => columnsById(project).get(id)!);
  // Rewrites our own workbook with another creator and the short title, so that the creator is
  // what differs between the two xlsx cases.
  const byAnother = async (creator: string) => {
    const workbook = new Workbook();
    await workbook.xlsx.load(exported(project, shown).buffer as ArrayBuffer);
    const [sheet] = Object.assign(workbook, { creator, lastModifiedBy: 'Site' }).worksheets;
    // Workbooks of earlier builds have the short title.
    [sheet.getCell('B1').value, sheet.getCell('B2').value] = ['Schedule % Complete', 100];
    return new Uint8Array(await workbook.xlsx.writeBuffer());
  };
  const [title, row] = ['Activity ID,Schedule % Complete', 'A,100%'];
  // A text file names no creator, so in these cases another title of ours has to show where it
  // comes from: Total Float (h), or the one that ends in (progress).
  const tables: [name: string, bytes: Uint8Array, isOurs: boolean][] = [
    ['ours.xlsx', await byAnother('Vantrel 4D'), true],
    ['p6.xlsx', await byAnother('Planner'), false],
    ['p6.csv', Buffer.from(`${title},status\n${row},`), false],
    ['p6.txt', Buffer.from(`task_code\tSCHEDULE % COMPLETE\nA\t100`), false],
    ['ours.csv', Buffer.from(`${title},Total Float (h)\n${row},0`), true],
    ['copied.csv', Buffer.from(`${title} (progress)\n${row}`), true],
  ];
  for (const [name, bytes, isOurs] of tables) {
    const { schedule, unknownColumns } = imported(project, bytes, name);
    expect([name, schedule.activities[0].percentComplete]).toEqual([name, isOurs ? 100 : 0]);
    // A column that is not ours is not silently ignored but named as unknown, in whatever case its
    // title is written.
    expect(unknownColumns.some((one) => /^schedule % complete$/i.test(one))).toBe(!isOurs);
  }
});

/** Our own workbook with something else in its sheet. */
function altered(from: string, to: string): Uint8Array {
  // Unpacks the archive, changes the first match in the sheet and packs it again. If the text is
  // not found, the workbook stays whole and the reader has no reason to refuse it.
  const parts = unzipSync(exported(awkward));
  const sheet = 'xl/worksheets/sheet1.xml';
  return zipSync({ ...parts, [sheet]: strToU8(strFromU8(parts[sheet]).replace(from, to)) });
}

const oleStart = [0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1];

// The bytes come from functions, so each file is built when its test runs. toThrow looks for a
// part of the message, which is why fragments of a sentence are enough.
test.each([
  ['an empty file', 'a.csv', () => [], 'The file is empty.'],
  ['a picture', 'a.xlsx', () => [0x89, 0x50, 0x4e, 0x47], 'It is no Excel workbook'],
  ['a workbook from before 2007', 'a.xls', () => oleStart, 'It is a workbook of an old Excel (.xls)'],
  ['a locked workbook', 'a.xlsx', () => [...oleStart, ...Buffer.from('EncryptedPackage', 'utf16le')], 'by a password'],
  ['half a workbook', 'a.xlsx', () => exported(awkward).subarray(0, 5000), 'The workbook is cut off or damaged.'],
  [
    'an altered workbook',
    'a.xlsx',
    () => exported(awkward).map((byte, at) => (at > 4000 && at < 4100 ? 7 : byte)),
    'damaged',
  ],
  ['a workbook with a cell beyond all others', 'a.xlsx', () => altered('r="B1"', 'r="ZZZZZZ1"'), 'damaged'],
  ['another archive', 'a.xlsx', () => zipSync({ 'content.xml': strToU8('<a/>') }), 'It is no Excel workbook'],
  ['a workbook without cells', 'a.xlsx', () => foreign((workbook) => workbook.addWorksheet('TASK')), 'is empty'],
])('%s is refused with a sentence', async (_, name, bytes, sentence) => {
  // Awaiting lets plain arrays through as they are, so cases with and without a promise share this
  // line.
  const file = Uint8Array.from(await bytes());
  expect(() => resultOf(readSpreadsheetInSteps(name, file))).toThrow(sentence);
});

/**
 * The leading mark tells the order of the bytes, and swap16 below turns it round along with the
 * text.
 */
const utf16 = (text: string) => Buffer.from(`\ufeff${text}`, 'utf16le');

// latin1 writes one byte for each character, so \x80 stays the byte that Windows-1252 reads as a
// euro sign. In the case below a report title, the comma between the months must not be taken for
// the separator.
test.each([
  ['Windows-1252', Buffer.from('Activity ID,Activity Name\r\nA,B\xe9ton \x80\r\n', 'latin1'), 'Béton €'],
  ['UTF-8', Buffer.from('\ufeffActivity ID,Activity Name\nA,Béton Ω'), 'Béton Ω'],
  ['UTF-16, as Excel saves "Unicode text"', utf16('Activity ID\tActivity Name\r\nA\t"Béton, Ω"'), 'Béton, Ω'],
  ['UTF-16, the other way round', utf16('Activity ID\tActivity Name\r\nA\tΩ').swap16(), 'Ω'],
  [
    'quotes, and a break within',
    Buffer.from('code,name\r\nA,"say ""12"" pipe,\nthen"\r\n ,\r\n'),
    'say "12" pipe,\nthen',
  ],
  ['below a report title', Buffer.from('Week 9; May, June;\n"Activity ID";Activity Name;\nA;B'), 'B'],
  ['a title that begins like a workbook', Buffer.from('PKG,Activity ID\nA,B'), 'B'],
  ['our own mark before a formula', Buffer.from("Activity ID,Activity Name\nA,'=1+1"), '=1+1'],
])('text is read: %s', (_, bytes, name) => {
  const { rows } = resultOf(readSpreadsheetInSteps('plan.CSV', bytes));
  // One row is left in each case: report titles and rows of blanks are dropped, and enclosing
  // quotes and our own mark are gone.
  expect(rows).toEqual([['A', name]]);
});

test('a European text separates cells by semicolons, for the sake of its numbers', () => {
  // 13/04/2026 can only have the day first, so 04/05/2026 in the same column is 4 May. In 1.007,5
  // the point groups thousands: 1007.5 days of 8 hours are 8060 hours.
  const text = 'Activity ID;Activity Name;Original Duration;Start\nA;Pour, cure;1.007,5;13/04/2026\nB;;;04/05/2026';
  const { schedule, unreadable } = imported(exampleProject({ A: {}, B: {} }), Buffer.from(text), 'plan.csv');
  expect(unreadable).toEqual([]);
  expect(schedule.activities).toMatchObject([
    { name: 'Pour, cure', originalDurationHours: 8060, start: at('2026-04-13 08:00') },
    { start: at('2026-05-04 08:00') },
  ]);
});
