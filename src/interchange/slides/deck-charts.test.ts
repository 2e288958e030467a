/*
 * Checks the charts of a deck at two stages: the figures that deckChart draws from a schedule for
 * a widget, and the file that comes out once addDeckChart has put those charts on slides. The
 * first stage flattens each chart into lines of text; the second unzips the written deck, parses
 * its chart XML and opens the embedded workbooks. Both build on the same small project of two
 * phases.
 */
import { Workbook } from 'exceljs';
import { strFromU8, unzipSync } from 'fflate';
import PptxGenJS from 'pptxgenjs';
import { SaxesParser } from 'saxes';
import { expect, test } from 'vitest';
import { twoPhases } from '../../core/reports/progress/two-phases.fixture';
import type { Widget, WidgetKind } from '../../core/reports/widget';
import { exampleWidget as widget } from '../../core/reports/widget.fixture';
import { chartSeries } from '../../core/reports/widgets/charts/hidden-series';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { deckChart } from './chart-data';
import { addDeckChart } from './deck-charts';

/**
 * The order counts: the texts expected of empty charts further down are listed in it.
 */
const kinds: WidgetKind[] = ['scurve', 'pscurve', 'combo', 'phasecurves', 'histogram', 'groupbars', 'donut'];

/**
 * deckChart can return nothing for a widget that is no chart, so only chart kinds may be passed
 * here.
 */
const chartOf = (project: Schedule, kind: WidgetKind, special?: Partial<Widget>) =>
  deckChart(widget(kind, special), project)!;

/** The data sheet of a chart: its categories, and a line for each series. */
function sheet(project: Schedule, kind: WidgetKind, special?: Partial<Widget>) {
  const { categories, layers } = chartOf(project, kind, special);
  const series = layers.flatMap((layer) => layer.series);
  // A null joins as nothing, so a gap shows only as an extra space: "Forecast:  10 40" is null,
  // 10, 40.
  return [categories.join(' '), ...series.map(({ name, values }) => `${name}: ${values.join(' ')}`)];
}

const worked = {
  ...twoPhases,
  resources: [exampleResource('r')],
  assignments: [exampleAssignment('Piles', 'r', { budgetQty: 40, actualQty: 10, remainingQty: 30 })],
};

test('an S-curve is in the hours that the screen shows where nothing has a cost, and its forecast begins today', () => {
  // The forecast starts from the 10 hours spent and ends at 10 + 30 remaining = 40, which here
  // equals the budget.
  expect(sheet(worked, 'scurve', { measure: 'cost' })).toEqual([
    '02-Mar-26 16-Mar-26 30-Mar-26',
    'Planned (PV): 0 20 40',
    'Earned (EV): 0 10 ',
    'Actual (AC): 0 10 ',
    'Forecast:  10 40',
  ]);
  // Colours must stay with their series when others are hidden, so the two that remain are checked
  // by value.
  const { layers } = chartOf(worked, 'scurve', { hiddenSeries: ['pv', 'ac'] });
  expect([layers[0].colors, layers[0].series.length]).toEqual([['EB6834', 'EDA100'], 2]);
});

test.each<[WidgetKind, Partial<Widget>, string[]]>([
  [
    'combo',
    { step: 'month' },
    [
      'Mar-26 Apr-26',
      'Period plan %: 100 0',
      'Period actual %:  ',
      'Cum. plan %: 100 100',
      'Cum. actual %:  ',
      'Cum. forecast %: 85 100',
    ],
  ],
  [
    'phasecurves',
    { step: 'week' },
    [
      'Mar-26 Apr-26',
      'Civil plan %: 100 ',
      'Civil actual %:  ',
      'Electrical plan %: 100 100',
      'Electrical actual %:  ',
    ],
  ],
  ['groupbars', {}, ['Civil Electrical', 'Plan %: 50 33.3', 'Actual %: 25 0']],
  ['donut', { title: 'To {datadate}' }, ['Complete In progress Not started', 'To 16-Mar-26: 0 1 1']],
  ['donut', { split: 'weight', weightage: { Civil: 1 } }, ['Civil Electrical', '–: 100 0']],
])('%s %o shows the figures of its card', (kind, special, expected) => {
  expect(sheet(twoPhases, kind, special)).toEqual(expected);
});

test('every chart can be written, and its data sheet holds its figures under names of any kind', async () => {
  // A number, a formula, a blank, characters that XML forbids or must escape, and a text too long
  // for an axis.
  const names = ['1.5', '=SUM(A1)', ' ', 'a\u0001\ufffe<b>&\n"c"', 'n'.repeat(200)];
  const area = (name: string, place: number) => ({
    start: at('2026-03-02'),
    finish: at('2026-05-01'),
    percentComplete: place * 20,
    codes: { Area: name },
  });
  const project = {
    ...worked,
    activities: [
      ...worked.activities,
      ...exampleProject(Object.fromEntries(names.map((name, place) => [place, area(name, place)]))).activities,
    ],
  };
  const charts = kinds.map((kind) => chartOf(project, kind, { dimension: 'code:Area', basis: 'equal' }));
  const deck = new PptxGenJS();
  for (const chart of charts) addDeckChart(deck.addSlide(), chart);
  // Each chart has a slide of its own, so parts and workbooks can be counted and paired with the
  // charts.
  const files = unzipSync((await deck.write({ outputType: 'uint8array' })) as Uint8Array);

  const parts = Object.keys(files).filter((path) => /charts\/chart\d+\.xml$/.test(path));
  expect(parts.length).toBe(charts.length);
  // Without an error handler the parser throws on malformed XML, which fails the test with no
  // expect.
  for (const path of parts) new SaxesParser().write(strFromU8(files[path])).close();

  const sheets = Object.keys(files).filter((path) => path.endsWith('.xlsx'));
  for (const [place, path] of sheets.entries()) {
    const workbook = new Workbook();
    // The unzipped bytes may be a view into a larger buffer; slice copies them, so that the buffer
    // holds this workbook alone.
    await workbook.xlsx.load(files[path].slice().buffer);
    const [page] = workbook.worksheets;
    const { categories, layers } = charts[place];
    const expected = [
      ['', ...categories],
      ...layers.flatMap(({ series }) => series.map(({ name, values }) => [name, ...values])),
    ];
    // Cells count from 1 and take the row first, so expected[1][2] is read from row 3, column 2.
    // Empty cells become null, which keeps a gap apart from a true zero.
    const columns = expected.map((column, x) => column.map((_, y) => page.getCell(y + 1, x + 1).value ?? null));
    expect(columns).toEqual(expected);
  }
  const { categories } = chartOf(project, 'groupbars', { dimension: 'code:Area', basis: 'equal' });
  // The two forbidden characters shrink to one space, the line break becomes another, and 200
  // letters are cut to 60 and an ellipsis.
  expect(categories).toEqual(['–', '(none)', '1.5', '=SUM(A1)', 'North', 'a <b>& "c"', `${'n'.repeat(60)}…`]);
});

test('a widget without figures gives the text of its card in place of a chart', () => {
  // The assignment to Piles is still there, but without its activity the histogram has nothing to
  // chart.
  expect(kinds.map((kind) => chartOf({ ...worked, activities: [] }, kind).missing)).toEqual([
    'No cost or labour data in this project.',
    'No weighted activities.',
    'No weighted activities.',
    'No weighted activities.',
    'No resource assignments to chart.',
    'No weighted activities.',
    'Nothing to show.',
  ]);
  for (const kind of ['scurve', 'combo', 'phasecurves', 'groupbars'] as const) {
    const hidden = chartOf(worked, kind, { hiddenSeries: chartSeries[kind]!.map(([id]) => id) });
    // The kind is passed along so that a failure in the loop names it.
    expect(hidden.missing, kind).toBe('All series of this chart are hidden.');
  }
});
