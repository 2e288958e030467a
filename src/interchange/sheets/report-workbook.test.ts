/*
 * Checks the report workbook by building its bytes, loading them with exceljs and comparing what
 * comes back with what the dashboard cards show. A test makes a schedule from a fixture or a
 * sample, sends it through bytesOf, in most cases by way of read, and looks up cells by sheet and
 * title. For the figures of the samples, the expected values come from the functions of the cards,
 * so a sheet and its card cannot drift apart unnoticed. Other tests pin down widths, number
 * formats, odd texts and the limits of a cell.
 */
import { Workbook } from 'exceljs';
import { strFromU8, unzipSync } from 'fflate';
import { SaxesParser } from 'saxes';
import { expect, test } from 'vitest';
import { sum } from '../../basics/numbers';
import { resultOf } from '../../basics/steps';
import type { ChartSeries } from '../../core/reports/chart-series';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { portfolioRow } from '../../core/reports/metrics/portfolio-row';
import { formatPercent, reportDay } from '../../core/reports/texts';
import type { Widget } from '../../core/reports/widget';
import { exampleWidget } from '../../core/reports/widget.fixture';
import { basisNote } from '../../core/reports/widgets/basis-note';
import { histogramContent } from '../../core/reports/widgets/charts/histogram';
import { progressCurveContent } from '../../core/reports/widgets/charts/progress-curve';
import { sCurveContent } from '../../core/reports/widgets/charts/s-curve';
import { kpiTileContent } from '../../core/reports/widgets/figures/kpi-tile';
import { activityTableContent } from '../../core/reports/widgets/tables/activity-table';
import { progressTableContent } from '../../core/reports/widgets/tables/progress-table';
import type { ReportTable } from '../../core/reports/widgets/tables/report-table';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { buildSampleProject, sampleOrder } from '../samples/registry';
import { buildWorkbook, type ReportWorkbookOptions } from './report-workbook';

/**
 * Runs the steps to their end and joins what buildWorkbook hands on, in the order in which it
 * comes. Options of a test replace the defaults one by one, so a test that gives a portfolio alone
 * still has a dashboard without widgets.
 */
function bytesOf(schedule: Schedule, options: Partial<ReportWorkbookOptions> = {}): Uint8Array {
  const parts: Uint8Array[] = [];
  resultOf(buildWorkbook(schedule, { dashboard: dashboard([]), ...options }, (part) => parts.push(part)));
  return Buffer.concat(parts);
}

/** The workbook as another program reads it. */
async function read(schedule: Schedule, options?: Partial<ReportWorkbookOptions>): Promise<Workbook> {
  const workbook = new Workbook();
  await workbook.xlsx.load(bytesOf(schedule, options).buffer as ArrayBuffer);
  return workbook;
}

const dashboard = (widgets: Widget[], special: Partial<Dashboard> = {}): Dashboard => ({
  id: 'd',
  name: 'Weekly',
  projectId: null,
  updatedAt: '',
  widgets,
  ...special,
});

/** What stands below a title. */
function column(workbook: Workbook, name: string, title: string | number): unknown[] {
  // Takes a title from the first row, a column number that counts from 1, or -1 for the last
  // column, which is where a total stands however many resources come before it.
  const sheet = workbook.getWorksheet(name)!;
  if (title === -1) return column(workbook, name, sheet.columnCount);
  // exceljs leaves index 0 of a row's values empty, so the index of a title is already its column
  // number: "Value" in the second column gives 2.
  const place = typeof title === 'number' ? title : (sheet.getRow(1).values as string[]).indexOf(title);
  const rows = Array.from({ length: sheet.rowCount - 1 }, (_, row) => sheet.getRow(row + 2));
  return rows.map((row) => row.getCell(place).value);
}

/**
 * A workbook has these even for an empty project, as the three lists are written with their titles
 * alone when no activity matches.
 */
const always = ['Summary', 'Late & Critical', 'Look-ahead 3 weeks', 'All Activities'];
const dates = { start: at('2026-03-02'), finish: at('2026-03-30') };
const agreed = { ...dates, baselineStart: dates.start, baselineFinish: dates.finish, totalFloatHours: 0 };
/**
 * Spread over the four weeks of the dates above, these 8 units make 2 a week, which a test below
 * relies on.
 */
const work = { budgetQty: 8, remainingQty: 8 };
const withWork = (type: 'labor' | 'material', amounts = {}) =>
  exampleProject({ A: dates }, [], {
    resources: [exampleResource('r', { type })],
    assignments: [exampleAssignment('A', 'r', { ...work, ...amounts })],
  });

// Each case lists the sheets it gets beyond the constant four. The lone milestone without hours
// gets neither progress sheet, not even one with a reason: cardState finds nothing missing there,
// but groupProgress returns no rows, and progress then leaves both out.
test.each<[string, Schedule, string[]]>([
  // These say why there is no progress.
  ['without activities', exampleProject({}), ['Progress', 'Progress S-Curve']],
  ['without anything that has a weight', exampleProject({ A: { ...agreed, type: 'finish-milestone', hours: 0 } }), []],
  ['without assignments', exampleProject({ A: dates }), ['Progress', 'Progress S-Curve']],
  ['with labour', withWork('labor'), ['Progress', 'Progress S-Curve', 'S-Curve', 'Resources by Week']],
  ['with material alone', withWork('material'), ['Progress', 'Progress S-Curve', 'Resources by Week']],
  [
    'with paid material',
    withWork('material', { budgetCost: 9 }),
    ['Progress', 'Progress S-Curve', 'S-Curve', 'Resources by Week'],
  ],
])('a project %s has only the sheets that say something', async (_, schedule, more) => {
  const names = async (options: Partial<ReportWorkbookOptions>) =>
    (await read(schedule, options)).worksheets.map(({ name }) => name);
  const expected = [...always, ...more];
  // Compared as sets, so the order is left open here. The empty portfolio must add no sheet.
  expect(new Set(await names({ portfolio: [] }))).toEqual(new Set(expected));
  const portfolio = [portfolioRow('p', schedule)];
  expect((await names({ portfolio })).at(-1)).toBe('Portfolio');
});

/** The cells of a card's column as texts. */
function cardTexts<Row extends object>({ rows, total, columns }: ReportTable<Row>, id: string): string[] {
  const { cell } = columns.find((one) => one.id === id)!;
  // The total follows the rows, as it does in the sheet, and a code is joined to its text without
  // a space so that each cell gives one string.
  return [...(rows as Row[]), ...(total ? [total] : [])].map(cell).map(({ code = '', text }) => code + text);
}

/** A cell as a card writes it. */
function asOnCard(value: unknown): string {
  // exceljs gives dates as Date objects and empty cells as null, so the former get the day format
  // of the cards and the latter become an empty text.
  if (value instanceof Date) return reportDay(value.getTime());
  return String(value ?? '');
}

test.each(sampleOrder)('the sheets of the sample "%s" have the very figures of the cards', async (key) => {
  const schedule = buildSampleProject(key).schedule!;
  const table = exampleWidget('progress', { title: 'Scope', dimension: 'wbs2', basis: 'hours' });
  const portfolio = [portfolioRow('p', schedule)];
  // Stands first on the dashboard but belongs to another project, so the workbook has to pass over
  // it and take the grouping of the next table.
  const ofAnother = exampleWidget('progress', { projectId: 'another' });
  const workbook = await read(schedule, { dashboard: dashboard([ofAnother, table]), portfolio });
  const cells = (name: string, title: string) => column(workbook, name, title);

  const metrics = 'dataDate finish finishVariance percentComplete spi cpi bac ev ac eac vac activities critical late';
  const tiles = metrics.split(' ').map((metric) => exampleWidget('kpi', { metric }));
  const texts = tiles.map((tile) => kpiTileContent(schedule, tile).text);
  // Cuts off the project's title at the top and the remark on look-aheads at the end. Without
  // slices there are no facts in between, and the last row left is the weighting of progress.
  expect(cells('Summary', 'Value').slice(1, -1)).toEqual([...texts, basisNote(table, schedule)]);
  const notes = tiles.map((tile) => [basisNote(tile, schedule), kpiTileContent(schedule, tile).hint]);
  // The weighting row goes too, as its note is not made from a tile. A tile with neither basis nor
  // hint has an empty cell, hence the null.
  expect(cells('Summary', 'Note').slice(1, -2)).toEqual(notes.map((own) => own.filter(Boolean).join(' · ') || null));

  const progress = progressTableContent(schedule, table);
  for (const [id, title] of Object.entries({ plan: 'Cum. BL Plan %', variance: 'Variance wrt BL (%)' })) {
    const shares = cells('Progress', title) as number[];
    expect(shares.map((share) => formatPercent(share, 2))).toEqual(cardTexts(progress, id));
  }

  const columns = {
    code: 'Activity ID',
    finish: 'Finish',
    variance: 'Variance (days late)',
    totalFloat: 'Total Float (d)',
  };
  // Filters and days must match those that the workbook passes to activityList, or the rows would
  // differ.
  for (const [name, settings] of [
    ['Late & Critical', { filter: 'late' }],
    ['Look-ahead 3 weeks', { filter: 'starting-soon', days: 21 }],
    ['All Activities', { filter: 'all' }],
  ] as const) {
    const card = activityTableContent(schedule, { ...settings, columns: Object.keys(columns) });
    for (const [id, title] of Object.entries(columns)) {
      expect(cells(name, title).map(asOnCard)).toEqual(cardTexts(card, id));
    }
  }

  const valuesOf = ({ points }: ChartSeries) => points.map(({ v }) => v);
  const curve = progressCurveContent(schedule, exampleWidget('pscurve', { basis: 'hours' })).lines;
  // The first two lines of the card have to be plan and actual; further lines are left out.
  expect([cells('Progress S-Curve', 'Cum. BL Plan %'), cells('Progress S-Curve', 'Cum. Actual %')]).toEqual(
    curve.slice(0, 2).map(valuesOf),
  );
  const amounts = sCurveContent(schedule, exampleWidget('scurve')).series;
  expect(['Planned', 'Earned', 'Actual', 'Forecast'].map((title) => cells('S-Curve', title))).toEqual(
    amounts.map(valuesOf),
  );

  const card = histogramContent(schedule);
  const cardTotals = card.bars.map(({ t, values }) => [t, sum(card.series.map(({ id }) => values.get(id) ?? 0))]);
  const weeks = (cells('Resources by Week', 'Week') as Date[]).map((week) => week.getTime());
  const totals = column(workbook, 'Resources by Week', -1) as number[];
  // Materials can make the sheet begin some weeks before the card, and those weeks are dropped.
  // The totals need only agree closely, as sums of fractions may differ in their last digits.
  expect(weeks.map((t, place) => [t, totals[place]]).filter(([t]) => t >= card.bars[0].t)).toEqual(
    cardTotals.map(([t, total]) => [t, expect.closeTo(total)]),
  );
});

test('numbers, dates and titles look as spreadsheets should show them', async () => {
  const schedule = buildSampleProject('hotel').schedule!;
  const workbook = await read(schedule, { portfolio: [portfolioRow('p', schedule)] });
  expect(workbook.creator).toBe('Vantrel 4D');
  expect(Date.now() - workbook.created.getTime()).toBeLessThan(60_000);
  // Turns each column into one text of its width and the number format in its first row of data,
  // such as "12 dd-mmm-yy". The format of plain cells is removed, so "26 General" becomes "26".
  const formats = workbook.worksheets.map((sheet) => [
    sheet.name,
    ...sheet.columns.map(({ width }, place) =>
      `${width} ${sheet.getRow(2).getCell(place + 1).numFmt ?? ''}`.replace(/ (General)?$/, ''),
    ),
  ]);
  const activityFormats = ['14', '42', '12', '11', ...Array(2).fill('12 dd-mmm-yy'), '15 dd-mmm-yy', '18', '14', '9'];
  // These are the least widths from the column definitions, since nothing in this sample needs
  // more room.
  expect(formats).toEqual([
    ['Summary', '26', '18', '30'],
    ['Progress', '30', '12 0.0%', '15 0.00%', '15 0.00%', '20 0.00%'],
    ['Progress S-Curve', '13 dd-mmm-yy', '15 0.00%', '15 0.00%', '13 0.00%', '14 0.00%', '15 0.00%'],
    ['Late & Critical', ...activityFormats],
    ['Look-ahead 3 weeks', ...activityFormats],
    ['All Activities', ...activityFormats],
    ['S-Curve', '12 dd-mmm-yy', ...Array(4).fill('14 #,##0')],
    ['Resources by Week', '12 dd-mmm-yy', ...Array(5).fill('14 #,##0.0'), '12 #,##0.0'],
    ['Portfolio', '14', '34', '12 dd-mmm-yy', '12 dd-mmm-yy', '18', '11 0.0%', '14', '8 0.00', '8 0.00', '11'],
  ]);
  for (const sheet of workbook.worksheets) {
    const { font, fill } = sheet.getCell('B1');
    expect(font).toMatchObject({ bold: true, color: { argb: 'FFFFFFFF' } });
    expect(fill).toMatchObject({ pattern: 'solid', fgColor: { argb: 'FF1F2123' } });
    expect(sheet.views[0]).toMatchObject({ state: 'frozen', ySplit: 1 });
    const isWide = ['Late & Critical', 'Look-ahead 3 weeks', 'All Activities', 'Portfolio'];
    // One page wide and as many pages long as it takes, which is what a height of 0 means, with
    // the titles repeated on each page.
    expect(sheet.pageSetup).toMatchObject({
      fitToPage: true,
      fitToWidth: 1,
      fitToHeight: 0,
      orientation: isWide.includes(sheet.name) ? 'landscape' : 'portrait',
      printTitlesRow: '1:1',
    });
  }
  // The formatted amount has 17 characters, more than the least width of 14, so the column has to
  // grow.
  const rupiahs = await read(withWork('labor', { budgetCost: 2e12 }));
  expect(rupiahs.getWorksheet('S-Curve')!.getColumn(2).width).toBeGreaterThan('2,000,000,000,000'.length);
  // Long IDs that begin alike would be cut to the same text.
  const longId = 'HPP-CIVIL-POWERHOUSE-0010';
  const coded = await read(exampleProject({ [longId]: dates }));
  expect(coded.getWorksheet('All Activities')!.getColumn(1).width).toBeGreaterThan(longId.length);
  const all = workbook.getWorksheet('All Activities')!;
  expect(all.autoFilter).toBe(`A1:J${all.rowCount}`);
});

test('what others typed stays what it is, in a file that every program can read', async () => {
  // Begins like a formula, has characters that XML must escape, and ends in a control character
  // that XML 1.0 does not allow even when escaped.
  const odd = '=1+1 <&"\u0001';
  // The odd text serves as ID, name, project code, element name and unit, so that it enters the
  // file in several ways. A resource called __proto__ would break a lookup in a plain object,
  // where that key reaches the prototype.
  const schedule = exampleProject({ [odd]: { ...agreed, name: odd, wbsId: 'w' }, Other: agreed }, [], {
    dataDate: dates.start,
    projectCode: odd,
    wbs: [{ id: 'w', code: 'w', name: odd, parentId: null, seq: 0 }],
    resources: [exampleResource('__proto__', { unit: odd })],
    assignments: [exampleAssignment(odd, '__proto__', work)],
  });
  // The second table would bring back plain titles if the workbook took the last one instead of
  // the first. The slice keeps the activity under the odd element and drops Other.
  const options: ReportWorkbookOptions = {
    dashboard: dashboard([exampleWidget('progress', { title: odd, totalLabel: odd }), exampleWidget('progress')], {
      slices: [{ dimension: 'wbs1', values: [odd] }],
    }),
  };
  for (const [path, bytes] of Object.entries(unzipSync(bytesOf(schedule, options)))) {
    // The parser throws at malformed XML, and the path tells which part of the archive it was in.
    expect(() => new SaxesParser().write(strFromU8(bytes)).close(), path).not.toThrow();
  }

  const workbook = await read(schedule, options);
  const written = odd.replace('\u0001', '');
  const progress = workbook.getWorksheet('Progress')!;
  expect(progress.getCell('A1').value).toBe(written);
  expect(column(workbook, 'Progress', 1)).toEqual([written, written]);
  // Row 3 is the total, below the titles and the one group.
  expect(progress.getCell('E3')).toMatchObject({ font: { bold: true }, fill: { fgColor: { argb: 'FFDBE5F1' } } });
  // The dashboard shows only a part of the project, and says which.
  expect(column(workbook, 'Summary', 'Value').slice(0, 2)).toEqual([
    `${written} – Example`,
    `WBS level 1 = ${written}`,
  ]);
  expect(column(workbook, 'All Activities', 'Name')).toEqual([written]);
  expect(column(workbook, 'Resources by Week', 2)).toEqual([2, 2, 2, 2]);
});

test('a title that no cell has room for is cut', async () => {
  const table = exampleWidget('progress', { title: 'long '.repeat(10_000) });
  const workbook = await read(exampleProject({ A: dates }), { dashboard: dashboard([table]) });
  const titles = workbook.getWorksheet('Progress')!.getRow(1);
  // Of 50,000 characters 32,767 remain, the most that a cell may hold, and the row stops at 409
  // points, the greatest height there is.
  expect([titles.getCell(1).text.length, titles.height]).toEqual([32_767, 409]);
});

test('materials have their columns, but neither count as hours nor shift the weeks of the histogram', async () => {
  // Sand arrives on seven working days, from Thursday 26 February to Friday 6 March, at 2 a day: 4
  // in the first week and 10 in the second. The crew's 8 hours spread over the two weeks from 2
  // March, 4 in each.
  const schedule = exampleProject(
    { Deliver: { start: at('2026-02-26'), finish: at('2026-03-09') }, Pour: { ...dates, finish: at('2026-03-16') } },
    [],
    {
      dataDate: at('2026-02-23'),
      resources: [exampleResource('Crew'), exampleResource('Sand', { type: 'material', unit: 'm3' })],
      assignments: [
        exampleAssignment('Deliver', 'Sand', { remainingQty: 14 }),
        exampleAssignment('Pour', 'Crew', work),
      ],
    },
  );
  const sheet = (await read(schedule)).getWorksheet('Resources by Week')!;
  // Rows and cells both count from 1 in exceljs, so an empty first entry is cut off twice. An
  // empty cell is undefined: Crew has one in the first week, where the total is 0 because sand is
  // no hours.
  expect(
    sheet
      .getSheetValues()
      .slice(1)
      .map((row) => (row as unknown[]).slice(1)),
  ).toEqual([
    ['Week', 'Crew (h)', 'Sand (m3)', 'Total (h)'],
    [new Date(at('2026-02-23')), undefined, 4, 0],
    [new Date(at('2026-03-02')), 4, 10, 4],
    [new Date(at('2026-03-09')), 4, undefined, 4],
  ]);
});
