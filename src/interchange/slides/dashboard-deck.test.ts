/*
 * Builds small dashboards from fixture widgets, turns them into real PowerPoint bytes and checks
 * the XML that comes out. Most tests go through slidesOf, which sorts the slides that partsOf has
 * unzipped and parsed; textsOf and rowsOf then reduce a slide to strings that can be compared.
 * Tests that look at layouts, charts or the package itself call partsOf directly, and one calls
 * fittedText without any deck. Many share the schedule in worked, so a test that needs another one
 * spreads it into a copy instead of changing it.
 */
import { strFromU8, unzipSync } from 'fflate';
import { SaxesParser } from 'saxes';
import { expect, test, vi } from 'vitest';
import { sum } from '../../basics/numbers';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { textToReplace } from '../../core/reports/dashboard/templates/control-summary';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import { type WidgetScope, widgetSchedule } from '../../core/reports/progress/slices';
import type { Slice, Widget } from '../../core/reports/widget';
import { exampleWidget as widget } from '../../core/reports/widget.fixture';
import { noteToReplace } from '../../core/reports/widget-kinds';
import { controlTableContent } from '../../core/reports/widgets/tables/control-table';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { runInSteps } from '../../ui/timing';
import { type DeckSource, dashboardToPptx } from './dashboard-deck';
import { fittedText } from './fitted-text';

/**
 * Page and slices go into the dashboard itself, while the rest replaces inputs of the deck. Both
 * are optional in a dashboard, which is why partsOf can default to an empty object.
 */
type Settings = Partial<DeckSource> & Pick<Dashboard, 'page' | 'slices'>;

/** The parts of a deck by their paths, after a look whether every one can be read. */
async function partsOf(widgets: Widget[], schedule: Schedule | null, { page, slices, ...others }: Settings = {}) {
  // Page and slices are spread in only where given, so that a dashboard without them lacks the
  // keys instead of holding undefined.
  const dashboard: Dashboard = {
    id: 'd',
    name: 'Weekly',
    projectId: null,
    widgets,
    updatedAt: '',
    ...(page && { page }),
    ...(slices && { slices }),
  };
  // The other settings come last and so win over the defaults. The default scheduleFor gives the
  // same schedule for any scope, without filtering; a test that depends on filtered rows has to
  // bring its own.
  const bytes = await runInSteps(
    dashboardToPptx({ dashboard, project: schedule, scheduleFor: () => schedule, portfolio: null, ...others }),
  );
  const parts = Object.entries(unzipSync(bytes)).map(([path, content]) => [path, strFromU8(content)] as const);
  // With no error handler set, the parser throws on XML that is not well-formed, and close()
  // catches elements left open. So any test with a control character in a title also checks that
  // it does not reach the file.
  for (const [, xml] of parts.filter(([path]) => /\.(xml|rels)$/.test(path))) new SaxesParser().write(xml).close();
  return parts;
}

/** The slides of a dashboard in order, without their numbers. */
async function slidesOf(...dashboard: Parameters<typeof partsOf>): Promise<string[]> {
  const parts = await partsOf(...dashboard);
  // Paths of other parts give NaN, which the filter below drops. Comparing numbers rather than
  // paths keeps slide 10 behind slide 2.
  const place = (path: string) => Number(/^ppt\/slides\/slide(\d+)\.xml$/.exec(path)?.[1]);
  // The field with the slide number is taken out, as its text would otherwise turn up among those
  // of textsOf.
  return parts
    .filter(([path]) => place(path))
    .sort(([a], [b]) => place(a) - place(b))
    .map(([, xml]) => xml.replace(/<a:fld .*?<\/a:fld>/s, ''));
}

/**
 * Texts stay as they are escaped in the XML, and one that is split into several runs comes back as
 * several entries.
 */
const textsOf = (xml: string) => [...xml.matchAll(/<a:t>([^<]*)</g)].map(([, text]) => text);
/**
 * One string for each table row, the head first, with "|" between cells: "EX|Example||27-Mar-26"
 * has an empty third cell. Only cells whose tag has no attributes are found.
 */
const rowsOf = (xml: string) =>
  [...xml.matchAll(/<a:tr .*?<\/a:tr>/gs)].map(([row]) =>
    [...row.matchAll(/<a:tc>.*?<\/a:tc>/gs)].map(([cell]) => textsOf(cell).join()).join('|'),
  );

/**
 * The two activities with work have equal hours but unequal costs, so that the basis shows in the
 * result: Piles at 50% gives 25% by hours (20 of 40 + 40) and 12.5% by cost (50 of 100 + 300).
 * Piles also ends seven days after its baseline, and Walls has no baseline dates at all. Changing
 * a number here changes expectations in many tests.
 */
const worked = exampleProject(
  {
    Piles: {
      status: 'in-progress',
      percentComplete: 50,
      start: at('2026-03-02'),
      finish: at('2026-03-20'),
      baselineStart: at('2026-03-02'),
      baselineFinish: at('2026-03-13'),
    },
    Walls: { start: at('2026-03-23'), finish: at('2026-03-27') },
    Ready: { type: 'finish-milestone', hours: 0, finish: at('2026-03-27'), totalFloatHours: 800 },
  },
  [],
  {
    resources: [exampleResource('r')],
    assignments: [
      exampleAssignment('Piles', 'r', { budgetQty: 40, budgetCost: 100 }),
      exampleAssignment('Walls', 'r', { budgetQty: 40, budgetCost: 300 }),
    ],
  },
);

test('the first slides have all figures as the screen shows them, evenly divided', async () => {
  // The second row has neither a metric nor a value, and is expected as "–" above its label.
  const rows = [
    { label: 'Done at {datadate}', metric: 'actualPct', value: '' },
    { label: 'Client', metric: null, value: '' },
  ];
  const widgets = [
    widget('info', { rows, basis: 'hours' }),
    widget('kpi', { title: 'Progress', metric: 'percentComplete', decimals: 2 }),
    widget('kpi', { metric: 'finish', decimals: 2 }),
    widget('slicer'),
    ...Array.from({ length: 13 }, (_, place) => widget('gauge', { title: `Dial ${place}`, metric: 'spi' })),
  ];
  const page = { subtitle: 'Against {baseline} of {baselinedate}' };
  const slides = await slidesOf(widgets, { ...worked, baselineInfo: { name: 'Rev 2' } } as Schedule, { page });
  const texts = slides.map(textsOf);
  // The info card sets hours as its basis, yet its figure is expected by cost, 12.5. Two decimals
  // apply to the percentage of the first KPI and leave the date of the second alone.
  expect(texts[0].slice(0, 12)).toEqual([
    ...['Weekly', 'EX – Example · Against Rev 2 of 09-Mar-26', '12.5', 'Done at 09-Mar-26', 'By cost', '–', 'Client'],
    ...['12.50%', 'Progress', 'By cost', '27-Mar-26', 'Forecast finish'],
  ]);
  // Two info rows, two KPIs and 13 dials make 17 figures, while the slicer adds none. They split
  // into 9 and 8, so that the first slide has room for 5 dials after the 4 other figures.
  const dials = texts.map((texts) => texts.filter((text) => text.startsWith('Dial')).length);
  expect(dials).toEqual([5, 8]);
});

test('a single figure stands beside the others, and what these have in common is said once', async () => {
  const shares = ['actualPct', 'blUtm'].map((metric) => ({ label: metric, metric, value: '' }));
  const [slide] = await slidesOf(
    [widget('cards', { title: 'Progress', rows: shares }), widget('gauge', { title: 'Index', good: 1, bad: 0.5 })],
    worked,
  );
  // The first two texts, title and subtitle of the deck, are skipped. "By labour hours" comes once
  // for both shares, and 0.90 lies between the bad 0.5 and the good 1, hence "Watch".
  expect(textsOf(slide).slice(2)).toEqual([
    ...['Progress', 'By labour hours', '0.90', 'Index', 'Watch · By cost', '25.0', 'actualPct', '100.0', 'blUtm'],
  ]);
});

test('a heading is said once: over what follows it, or in large letters where that is nothing', async () => {
  const slides = await slidesOf(
    [
      widget('banner', { title: 'Progress {datadate}' }),
      widget('slicer'),
      widget('kpi', { title: 'SPI', metric: 'spi' }),
      widget('info', { title: 'Dates', rows: [{ label: 'Signed', metric: null, value: 'May' }] }),
      widget('milestones', { title: 'Milestones', showDone: true }),
      widget('text', { title: 'Thank you' }),
      widget('text', { title: 'Claims', text: textToReplace }),
      widget('text', { title: 'Text / note', text: noteToReplace }),
      widget('image', { title: 'Site' }),
      widget('banner', { title: 'The end' }),
    ],
    worked,
  );
  const heading = 'Progress 09-Mar-26';
  // Ten widgets give only four slides: the slicer, the two texts that still hold their template
  // wording and the image without a picture get none. The slicer does not come between a heading
  // and what follows it, and the last banner, with nothing after it, becomes a slide of its own.
  expect(slides.map((slide) => textsOf(slide).slice(0, 3))).toEqual([
    ['Weekly', 'EX – Example · Data date 09-Mar-26', heading],
    ['Milestones', heading, 'ID'],
    ['Thank you', heading],
    ['The end'],
  ]);
  expect(textsOf(slides[0])).toContain(`${heading} · Dates`);
  // With nothing to show there is still a title slide, and its subtitle drops the data date where
  // that is null.
  expect((await slidesOf([widget('slicer')], { ...worked, dataDate: null })).map(textsOf)).toEqual([
    ['Weekly', 'EX – Example'],
  ]);
});

test('the slides of a filtered dashboard name the filter, and a slide that shows another part says so', async () => {
  const slices = [{ dimension: 'wbs1', values: ['Civil'] }];
  const widgets = [widget('kpi', { title: 'SPI', ignoreSlicers: true }), widget('table', { ignoreSlicers: true })];
  const page = { footer: 'As of {datadate}' };
  // The default scheduleFor does not filter, so this test covers what the slides say about the
  // filter, not which rows they have.
  const parts = new Map(await partsOf([...widgets, widget('table')], worked, { page, slices }));
  const texts = (path: string) => textsOf(parts.get(`ppt/${path}.xml`)!);
  const footer = texts('slideLayouts/slideLayout2').find((text) => text.includes('EX'));
  expect(footer).toBe('As of 09-Mar-26 · EX · Filter: WBS level 1 = Civil');
  expect(texts('slides/slide1')).toEqual(
    expect.arrayContaining(['EX – Example · Data date 09-Mar-26 · Filter: WBS level 1 = Civil', 'SPI (Whole project)']),
  );
  // The KPI is on slide 1, so the tables are slides 2 and 3, and only the first of them ignores
  // the slicers.
  expect([2, 3].map((place) => texts(`slides/slide${place}`).includes('Whole project'))).toEqual([true, false]);
});

/**
 * Has both kinds of values: nulls, which become empty cells, and fractions that need rounding, as
 * 0.4526 to 45.3% and 0.987 to 0.99.
 */
const stored: PortfolioRow = {
  projectId: '1',
  code: 'EX',
  name: 'Example',
  dataDate: null,
  finish: at('2026-03-27'),
  varianceDays: null,
  hasOnlyPlannedDates: false,
  percent: 0.4526,
  basis: 'By cost',
  spi: 0.987,
  cpi: null,
  late: 2,
};

test('tables have the rows of their cards under columns of their own', async () => {
  const widgets = [
    widget('table', { filter: 'all', columns: ['code'], sort: { by: 'code', desc: true } }),
    widget('milestones', { days: 200 }),
    widget('lookahead'),
    // With a project of its own, it does not wait for the baseline of the dashboard's.
    widget('progress', { dimension: 'user:None', totalLabel: 'ALL', projectId: 'p' }),
    widget('portfolio'),
  ];
  const [, ...slides] = await slidesOf(widgets, worked, { portfolio: [stored] });
  // The title slide and the head rows are cut off. Float is given in days of eight hours, so the
  // 800 hours of Ready become 100; the variance of progress is actual less plan, 12.5% − 13.9% =
  // −1.4%.
  expect(slides.map((slide) => rowsOf(slide).slice(1))).toEqual([
    [
      'Walls|Activity Walls|Not started|0%|23-Mar-26|27-Mar-26||',
      'Ready|Activity Ready|Not started|0%||27-Mar-26||',
      'Piles|Activity Piles|In progress|50%|02-Mar-26|20-Mar-26|13-Mar-26|7',
    ],
    ['Ready|Activity Ready||27-Mar-26||100|At risk'],
    ['09-Mar-26|Piles|Activity Piles|02-Mar-26|20-Mar-26|50%', '23-Mar-26|Walls|Activity Walls|23-Mar-26|27-Mar-26|0%'],
    ['(none)|100.0%|13.9%|12.5%|8.9%|-1.4%', 'ALL|100.0%|13.9%|12.5%|8.9%|-1.4%'],
    ['EX|Example||27-Mar-26||45.3%|By cost|0.99||2'],
  ]);
  const behind = exampleProject({ Piles: { totalFloatHours: -16 } });
  const [, floats] = await slidesOf([widget('table', { filter: 'negative-float' })], behind);
  expect(rowsOf(floats)[1]).toMatch(/\|-2$/);
});

test('a long table says what it leaves out, also by its own limit; a look-ahead counts all of each week', async () => {
  const start = at('2026-03-16');
  const project = exampleProject(
    Object.fromEntries(Array.from({ length: 30 }, (_, place) => [`A${place}`, { start }])),
  );
  const widgets = [
    widget('table', { filter: 'all' }),
    widget('table', { filter: 'all', limit: 5 }),
    widget('lookahead'),
  ];
  const [, ...slides] = await slidesOf(widgets, project);
  // Row counts include the head: 19 means 18 of 30 activities, which leaves 12, and a limit of 5
  // gives 6 rows and leaves 25.
  expect(slides.map((slide) => [rowsOf(slide).length, textsOf(slide).at(-1)])).toEqual([
    [19, '12 more rows in the Excel export.'],
    [6, '25 more rows in the Excel export.'],
    [19, '12 more rows in the Excel export.'],
  ]);
  // The week counts 30 although its table shows 18, so the counts must be taken before rows are
  // cut.
  expect(textsOf(slides[2])).toContain('Weeks of 09-Mar-26 (0), 16-Mar-26 (30), 23-Mar-26 (0)');
});

test('a long table leads to the workbook only where that has its rows', async () => {
  const activities = Array.from({ length: 30 }, (_, place) => {
    return [`A${place}`, { codes: { Area: place < 25 ? 'North' : 'South' } }] as const;
  });
  const own = exampleProject(Object.fromEntries(activities));
  const projects = new Map([
    ['own', own],
    ['other', exampleProject(Object.fromEntries(activities))],
  ]);
  const slices = [{ dimension: 'code:Area', values: ['North'] }];
  // The slices go both to the deck and to scheduleFor, which here really filters; with only one of
  // them, the rows on the slide and the filter of the dashboard would disagree.
  const leftOut = async (slices: Slice[], settings: Partial<Widget>) => {
    const scheduleFor = (scope: WidgetScope) => widgetSchedule(projects.get(scope.projectId ?? 'own')!, scope, slices);
    const [, slide] = await slidesOf([widget('table', { filter: 'all', ...settings })], own, { scheduleFor, slices });
    return textsOf(slide).at(-1);
  };
  // The workbook is named only where it holds the same rows. Another project is not in it, and
  // with the slicer set to North it has 25 rows, not the 30 of a card that ignores slicers. A card
  // that keeps to North itself shows 18 of those 25 and leaves 7.
  expect(await leftOut([], { projectId: 'other' })).toBe('12 more rows');
  expect(await leftOut([], { projectId: 'own', ignoreSlicers: true })).toBe('12 more rows in the Excel export.');
  expect(await leftOut(slices, { ignoreSlicers: true })).toBe('12 more rows');
  expect(await leftOut(slices, { where: slices })).toBe('7 more rows in the Excel export.');
});

test('where names are cut, what stands beside them is whole', async () => {
  const name = 'Northern retaining walls '.repeat(5);
  const row = { ...stored, name, dataDate: at('2026-05-01'), basis: 'By duration' };
  const portfolio = Array.from({ length: 18 }, () => row);
  const [, slide] = await slidesOf([widget('portfolio')], worked, { portfolio });
  // Only the name may end in "…"; the pattern spells out the other cells so that a shortened date
  // or basis fails.
  expect(rowsOf(slide)[1]).toMatch(
    /^EX\|Northern retaining walls [^|]*…\|01-May-26\|27-Mar-26\|\|45\.3%\|By duration\|0\.99\|\|2$/,
  );
});

test.each([
  [2, 'Walls', 20],
  [18, 'Walls', 12],
  [6, 'Formwork and reinforcement of the northern retaining walls '.repeat(3), 13],
  [18, 'Formwork and reinforcement of the northern retaining walls '.repeat(9), 10],
])('a table of %i rows is as large as its slide allows, and ends on it', async (count, name, size) => {
  const project = exampleProject(
    Object.fromEntries(Array.from({ length: count }, (_, place) => [`A${place}`, { name }])),
  );
  const [, slide] = await slidesOf([widget('table', { filter: 'all' })], project);
  const [table] = /<a:tbl>.*<\/a:tbl>/s.exec(slide)!;
  // Sizes are in hundredths of a point. Comparing sets also checks that head and rows share one
  // size.
  expect(new Set([...table.matchAll(/ sz="(\d+)"/g)].map(([, sz]) => Number(sz) / 100))).toEqual(new Set([size]));
  // Lengths in the file are in units of which 914,400 make an inch.
  const inches = (pattern: RegExp) => sum([...table.matchAll(pattern)].map(([, length]) => Number(length))) / 914_400;
  expect(inches(/<a:tr h="(\d+)"/g)).toBeLessThanOrEqual(5.7);
  expect(inches(/<a:gridCol w="(\d+)"/g)).toBeCloseTo(12.533, 3);
});

test('a control table measures the plan at the cut-off of its card', async () => {
  const card = widget('controltable', { cutoff: 'monthstart', dimension: 'user:None' });
  const [, slide] = await slidesOf([card], worked);
  const { total } = controlTableContent(worked, card);
  // The plan is 0 because the data date is 9 March and the baseline of Piles starts on 2 March,
  // after the last month end. The actual is not cut back: 25% by hours, so the variance is +25%.
  expect(rowsOf(slide)[1]).toBe('(none)|100.0%|0.0%|25.0%|0.0%|25.0%');
  expect(total).toMatchObject({ plan: 0, actual: 0.25, variance: 0.25 });
  expect(textsOf(slide)).toContain('By labour hours · Plan and forecast to last month end');
});

test('a long text is written smaller, and ends in "…" only where there is no room for it at all', () => {
  const box = { w: 12, h: 5 };
  // The exact size of the long text depends on how letters are measured, so only its range is
  // checked: below the wanted 16, above the smallest size of 7.
  const sizes = ['', 'Short', 'A long note. '.repeat(200)].map((text) => fittedText(text, box, 16));
  expect(sizes).toEqual([
    { text: '', fontSize: 16 },
    { text: 'Short', fontSize: 16 },
    { text: 'A long note. '.repeat(200), fontSize: expect.toSatisfy((size) => size > 7 && size < 16) },
  ]);
  // The emoji takes several code units, and \P{Cs} with the u flag refuses half of a surrogate
  // pair, so a cut through the middle of one fails. The other text has line breaks only, and must
  // be cut by its height.
  for (const text of ['🏗️'.repeat(9000), '\n'.repeat(999)]) {
    const cut = fittedText(text, box, 16);
    expect(cut).toEqual({ text: expect.stringMatching(/^\P{Cs}+…$/u), fontSize: 7 });
    expect(cut.text.length).toBeLessThan(text.length);
  }
});

test('a picture keeps its proportions', async () => {
  vi.stubGlobal(
    'Image',
    class {
      /**
       * Any picture loaded in this test measures 100 by 200, half as wide as it is high.
       */
      naturalWidth = 100;
      naturalHeight = 200;
      decode() {}
    },
  );
  const image = 'data:image/png;base64,AAAA';
  const [, whole, filling] = await slidesOf(
    [widget('image', { image }), widget('image', { title: 'Site\u0001', image, fit: 'cover' })],
    null,
  );
  // 12.533 wide, the picture is 25.066 high, of which 5.7 are shown; 5.7 high, it is 2.85 wide and has room at its sides.
  expect(whole).toContain('<a:srcRect l="-169877" r="-169877" t="0" b="0"/>');
  // Crops are in thousandths of a per cent of the picture: (25.066 − 5.7) / 2 / 25.066 is 38.630%
  // off the top and the bottom. The negative crop above adds room instead: (12.533 / 2.85 − 1) / 2
  // is 169.877% at each side.
  expect(filling).toContain('<a:srcRect l="0" r="0" t="38630" b="38630"/>');
  for (const slide of [whole, filling]) expect(slide).toContain('<a:ext cx="11460175" cy="5212080"/>');
  // The logo of the report stands on every slide, 0.36 inches high.
  const parts = new Map(await partsOf([], null, { page: { logo: image } }));
  for (const layout of [2, 3]) {
    expect(parts.get(`ppt/slideLayouts/slideLayout${layout}.xml`)).toContain('<a:ext cx="164592" cy="329184"/>');
  }
});

test('what cannot be shown says so on its slide', async () => {
  const projects: Record<string, Schedule> = { own: worked, 'without work': exampleProject({}) };
  // Null characters and U+FFFF are not allowed in XML, so the title tests their removal.
  // "constructor" is a name that plain objects inherit; looked up in one it would be found, though
  // it is no kind of widget.
  const widgets = [
    widget('kpi', { metric: 'of a later version' }),
    widget('quantity', { title: 'Concrete\u0000 & \uffffsteel' }),
    widget('constructor' as 'text'),
    widget('histogram', { projectId: 'without work' }),
    widget('progress', { projectId: 'without work' }),
    widget('scurve', { title: 'Blocked' }),
    widget('table', { title: 'Elsewhere', projectId: 'gone' }),
    widget('text', { text: 'Note{project}', projectId: 'gone' }),
  ];
  const [title, ...slides] = await slidesOf(widgets, null, {
    // An unknown project gives null, which leads to the sentence about no project, and the
    // {project} of the note becomes empty. Cards that name none get the worked schedule.
    scheduleFor: ({ projectId }) => projects[projectId ?? 'own'] ?? null,
    project: worked,
  });
  expect(textsOf(title).slice(-3)).toEqual(['–', 'of a later version', 'This version does not know the figure.']);
  expect(slides.map((slide) => textsOf(slide).at(-1))).toEqual([
    'quantity widget: see the dashboard in Vantrel.',
    'constructor widget: see the dashboard in Vantrel.',
    'No resource assignments to chart.',
    'No weighted activities.',
    'Needs a baseline: Baseline assigned, Schedule calculated missing.',
    'No project selected for this widget.',
    'Note',
  ]);
});

test('the parts of a deck are those that it lists, and their elements stand in the order of the format', async () => {
  const parts = new Map(
    await partsOf([widget('scurve', { projectId: 'p' }), widget('table', { filter: 'all', limit: 1 })], worked),
  );
  const listed = [...parts.get('[Content_Types].xml')!.matchAll(/PartName="\/(.*?)"/g)].map(([, path]) => path);
  // Checks one direction only: a listed part has to exist, but one that exists without being
  // listed passes.
  expect([...parts.keys()]).toEqual(expect.arrayContaining(listed));
  expect(parts.get('ppt/presentation.xml')).toMatch(/<p:sldMasterIdLst>.*<p:notesMasterIdLst>.*<p:sldIdLst>.*<p:sldSz/);
  // Slide 3 is the table. Its shapes need ids of their own, however they were added to the slide.
  const shapes = [...parts.get('ppt/slides/slide3.xml')!.matchAll(/<p:cNvPr id="(\d+)"/g)].map(([, id]) => id);
  expect(new Set(shapes).size).toBe(shapes.length);
  const [line] = /<c:lineChart>.*<\/c:lineChart>/s.exec(
    [...parts].find(([path]) => path.startsWith('ppt/charts/chart'))![1],
  )!;
  // The series are planned, earned, actual and forecast; the last two are the ones that
  // dashedLines matches by name.
  const dashes = [...line.matchAll(/<c:ser>.*?<a:prstDash val="(\w+)"/gs)].map(([, dash]) => dash);
  expect(dashes).toEqual(['solid', 'solid', 'sysDash', 'sysDash']);
  // The format fixes the order of these elements. The pattern also looks for invertIfNegative,
  // which belongs to bars, so that one left in a line series would break the comparison.
  const elements = [...line.matchAll(/<c:(grouping|varyColors|ser|invertIfNegative|marker|dLbls|cat|val|axId)[ >]/g)];
  expect(elements.map(([, name]) => name).join(' ')).toBe(
    `grouping varyColors ${'ser marker dLbls cat val '.repeat(4)}dLbls marker axId axId`,
  );
});
