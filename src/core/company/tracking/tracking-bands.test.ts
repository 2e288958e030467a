/*
 * Groups a handful of rows in different ways and compares the bands as short texts, then looks
 * closely at the totals of one band. Rows start from the summary of an empty project, so each test
 * row names only the figures that matter to it.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { summarizeProject, type TrackingRow } from './summarize-project';
import { groupTrackingRows, type TrackingGroup } from './tracking-bands';

const empty = summarizeProject(exampleProject({}));

function row(code: string, figures: Partial<TrackingRow>): TrackingRow {
  return { ...empty, id: code, code, ...figures };
}

/**
 * P10 and P9 carry the only budgets. Together they come to (10 × 300 + 50 × 100) / 400 = 20 %,
 * where a plain average would give 30 %.
 */
const rows = [
  row('P10', { eps: ['EN | Energy', 'A'], earnedPct: 10, bac: 300, activities: 5, start: at('2026-05-01') }),
  row('P9', { eps: ['EN', 'B'], earnedPct: 50, bac: 100, activities: 2, start: at('2026-04-01') }),
  row('P2', { eps: ['CIV | Civil'], activities: 1 }),
  row('P1', { eps: ['CIV | Civil'] }),
  row('P3', {}),
];
/**
 * "constructor" is also a property that every plain object inherits. P10 has codes but none of
 * that type, so it must land in "(no code)" and not under the inherited function.
 */
const codes = new Map<string, Record<string, string>>([
  ['P10', { Region: 'South' }],
  ['P1', { Region: 'North', constructor: 'x' }],
]);

// A dash stands for a band whose budgets come to 0. Bands are keyed by the ID of the top node, so
// "EN" joins "EN | Energy" and takes the label of the row met first.
test.each<[TrackingGroup, string[]]>([
  ['none', ['All projects: P1 P2 P3 P9 P10 = 20%']],
  ['eps', ['(no EPS): P3 = –', 'Civil: P1 P2 = –', 'Energy: P9 P10 = 20%']],
  ['pcode:Region', ['(no code): P2 P3 P9 = 50%', 'North: P1 = –', 'South: P10 = 10%']],
  ['pcode:constructor', ['(no code): P2 P3 P9 P10 = 20%', 'x: P1 = –']],
])('grouped by %s, projects stand in their bands; budgets weigh their progress', (group, expected) => {
  const bands = groupTrackingRows(rows, group, (id) => codes.get(id));
  const texts = bands.map(({ label, projects, total }) => {
    const earned = total.earnedPct === null ? '–' : `${total.earnedPct}%`;
    return `${label}: ${projects.map(({ code }) => code).join(' ')} = ${earned}`;
  });
  expect(texts).toEqual(expected);
});

test('a band has the sums of its projects, and the dates that enclose them, without those that are only listed', () => {
  // Counted in, this copy of P10 would raise the budget to 700 and pull the start to January.
  const trial = { ...rows[0], id: 'trial', code: 'P10-R', start: at('2026-01-01'), isOutsideSums: true };
  // Bands are sorted by label, so Energy is the third, after "(no EPS)" and Civil.
  const [, , { projects, total }] = groupTrackingRows([...rows, trial], 'eps', () => undefined);
  expect(projects.map(({ code }) => code)).toEqual(['P9', 'P10', 'P10-R']);
  expect(total).toMatchObject({ bac: 400, activities: 7, start: at('2026-04-01'), finish: null, earnedPct: 20 });
});
