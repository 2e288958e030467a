import { strFromU8, unzipSync } from 'fflate';
import { SaxesParser } from 'saxes';
import { expect, test } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard';
import type { Widget } from '../../core/reports/widget';
import { exampleWidget as widget } from '../../core/reports/widget.fixture';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { runInSteps } from '../../ui/timing';
import { type DeckSource, dashboardToPptx } from './dashboard-deck';

/** The slides of a dashboard in order, without their numbers, after a look whether every part of the file can be read. */
async function slidesOf(
  widgets: Widget[],
  schedule: Schedule | null,
  { page, ...others }: Partial<DeckSource> & Pick<Dashboard, 'page'> = {},
): Promise<string[]> {
  const dashboard: Dashboard = {
    id: 'd',
    name: 'Weekly',
    projectId: null,
    widgets,
    updatedAt: '',
    ...(page && { page }),
  };
  const bytes = await runInSteps(
    dashboardToPptx({ dashboard, scheduleFor: () => schedule, portfolio: null, ...others }),
  );
  const parts = Object.entries(unzipSync(bytes)).map(([path, content]) => [path, strFromU8(content)] as const);
  for (const [, xml] of parts.filter(([path]) => /\.(xml|rels)$/.test(path))) new SaxesParser().write(xml).close();
  const place = (path: string) => Number(/^ppt\/slides\/slide(\d+)\.xml$/.exec(path)?.[1]);
  return parts
    .filter(([path]) => place(path))
    .sort(([a], [b]) => place(a) - place(b))
    .map(([, xml]) => xml.replace(/<a:fld .*?<\/a:fld>/s, ''));
}

const textsOf = (xml: string) => [...xml.matchAll(/<a:t>([^<]*)</g)].map(([, text]) => text);
const rowsOf = (xml: string) =>
  [...xml.matchAll(/<a:tr .*?<\/a:tr>/gs)].map(([row]) =>
    [...row.matchAll(/<a:tc>.*?<\/a:tc>/gs)].map(([cell]) => textsOf(cell).join()).join('|'),
  );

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
    Ready: { type: 'finish-milestone', hours: 0, finish: at('2026-03-27'), totalFloatHours: 0 },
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

test('the title slide has the first sixteen figures as the screen shows them', async () => {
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
  expect(slides).toHaveLength(1);
  const texts = textsOf(slides[0]);
  expect(texts.slice(0, 10)).toEqual([
    ...['Weekly', 'Against Rev 2 of 09-Mar-26'],
    ...['12.5', 'Done at 09-Mar-26', '–', 'Client', '12.50%', 'Progress', '27-Mar-26', 'Forecast finish'],
  ]);
  expect([texts.includes('Dial 11'), texts.includes('Dial 12')]).toEqual([true, false]);

  expect((await slidesOf([widget('slicer')], { ...worked, dataDate: null })).map(textsOf)).toEqual([
    ['Weekly', 'Weekly'],
  ]);
});

test('tables have their own columns, whatever those of the card', async () => {
  const portfolio = [
    { projectId: '1', code: 'EX', name: 'Example', dataDate: null, finish: at('2026-03-27'), varianceDays: null },
  ].map((row) => ({ ...row, percent: 0.4526, spi: 0.987, cpi: null, late: 2 }));
  const widgets = [
    widget('table', { filter: 'all', columns: ['code'], sort: { by: 'code', desc: true } }),
    widget('milestones'),
    widget('lookahead'),
    widget('progress', { dimension: 'user:None', totalLabel: 'ALL' }),
    widget('portfolio'),
  ];
  const [, ...slides] = await slidesOf(widgets, worked, { portfolio });
  expect(slides.map((slide) => rowsOf(slide).slice(1))).toEqual([
    [
      'Ready|Activity Ready|not-started|0%||27-Mar-26||',
      'Piles|Activity Piles|in-progress|50%|02-Mar-26|20-Mar-26|13-Mar-26|7',
      'Walls|Activity Walls|not-started|0%|23-Mar-26|27-Mar-26||',
    ],
    ['Ready|Activity Ready||27-Mar-26||0|at-risk'],
    ['09-Mar-26|Piles|Activity Piles|02-Mar-26|20-Mar-26|50%', '23-Mar-26|Walls|Activity Walls|23-Mar-26|27-Mar-26|0%'],
    ['(none)|100.0%|16.7%|12.5%|10.2%|-4.2%', 'ALL|100.0%|16.7%|12.5%|10.2%|-4.2%'],
    ['EX|Example||27-Mar-26||45.3%|0.99||2'],
  ]);
});

test('a long table says what it leaves out, and goes on where its rows are too high', async () => {
  const names = (name: string) =>
    Object.fromEntries(Array.from({ length: 30 }, (_, place) => [`A${place + 10}`, { name: `${name} ${place}` }]));
  const table = [widget('table', { title: 'All', filter: 'all' })];
  const [, slide, ...more] = await slidesOf(table, exampleProject(names('Wall')));
  expect([rowsOf(slide).length, textsOf(slide).at(-1), more]).toEqual([19, '12 more rows in the Excel export.', []]);

  const [, ...pages] = await slidesOf(table, exampleProject(names('Excavation of the deep basement '.repeat(5))));
  const rows = pages.map(rowsOf);
  expect(rows.map(([head]) => head)).toEqual(pages.map(() => rowsOf(slide)[0]));
  expect(rows.length).toBeGreaterThan(1);
  expect(rows.flat()).toHaveLength(18 + rows.length);
  expect(textsOf(pages[1])[0]).toBe('All (continued)');
});

test('a picture keeps its proportions', async () => {
  const png = Buffer.alloc(24);
  png.writeUInt32BE(0x89504e47, 0);
  png.writeUInt32BE(400, 16);
  png.writeUInt32BE(100, 20);
  // A segment of two bytes, and the frame of 100 × 200.
  const jpeg = Buffer.from('ffd8ffe00002ffc000110800c8006403', 'hex');
  const pictures = [
    widget('image', { image: `data:image/png;base64,${png.toString('base64')}` }),
    widget('image', { image: `data:image/jpeg;base64,${jpeg.toString('base64')}`, fit: 'cover' }),
  ];
  const [, whole, filling] = await slidesOf(pictures, null);
  const sizeOf = (xml: string) => /<p:pic>.*?<a:ext cx="(\d+)" cy="(\d+)"/s.exec(xml)!.slice(1).map(Number);
  const [width, height] = sizeOf(whole);
  expect(width / height).toBeCloseTo(4, 3);
  expect(sizeOf(filling).map((size) => size / 914400)).toEqual([expect.closeTo(12.533, 3), expect.closeTo(5.7, 3)]);
  // 12.533 wide, the picture is 25.066 high, of which 5.7 are shown.
  expect(filling).toContain('<a:srcRect l="0" r="0" t="38630" b="38630"/>');
});

test('what cannot be shown says so on its slide', async () => {
  const projects: Record<string, Schedule> = { own: worked, 'without work': exampleProject({}) };
  const widgets = [
    widget('kpi', { metric: 'of a later version' }),
    widget('quantity', { title: 'Concrete\u0000 & \uffffsteel' }),
    widget('constructor' as 'text'),
    widget('image', { image: 'data:image/png;base64,AAAA' }),
    widget('histogram', { projectId: 'without work' }),
    widget('table', { filter: 'negative-float' }),
    widget('scurve', { title: 'Blocked' }),
    widget('table', { title: 'Elsewhere', projectId: 'gone' }),
    widget('text', { text: 'Note{project}', projectId: 'gone' }),
  ];
  const [title, ...slides] = await slidesOf(widgets, null, {
    scheduleFor: ({ projectId }) => projects[projectId ?? 'own'] ?? null,
    blocked: ({ title }) => title === 'Blocked',
  });
  expect(textsOf(title)).toContain('of a later version');
  expect(slides.map((slide) => textsOf(slide).at(-1))).toEqual([
    'quantity widget: see the dashboard in Vantrel.',
    'constructor widget: see the dashboard in Vantrel.',
    'The picture cannot be read.',
    'No resource assignments to chart.',
    'None.',
    'Needs a baseline: assign one and schedule the project, then export again.',
    'No project selected for this widget.',
    'Note',
  ]);
});
