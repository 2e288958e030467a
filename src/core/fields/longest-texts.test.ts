/*
 * Checks that longestTexts never falls short of the real cells. An example project with very
 * large, negative and fractional figures is shown under three sets of display preferences. For
 * each column, the longest text that longestTexts gives is measured against the longest that
 * cellText writes for the project's activities.
 */
import { afterEach, expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { cellText } from './column';
import { columnContext } from './column-context';
import { columnsFor } from './columns';
import { applyDisplayPrefs, type DisplayPrefs, defaultDisplayPrefs } from './display';
import { longestTexts } from './longest-texts';

// Preferences apply to the whole module rather than being passed to cellText, so they are put back
// before another test reads them.
afterEach(() => applyDisplayPrefs(defaultDisplayPrefs));

const done = { status: 'complete', actualStart: at('2026-09-28 08:00'), start: at('2026-09-28 08:00') } as const;
/**
 * A total float of -1,234,567 hours takes more room than one of 8, so keeping only the greatest
 * figure of a column would not be enough.
 */
const project = exampleProject(
  {
    A: { hours: 546_792, totalFloatHours: -1_234_567, type: 'finish-milestone' },
    'P1EWCC-PWP01-A1010': { hours: 10.2, totalFloatHours: 8, percentComplete: 100, ...done, finish: done.start },
    B: { constraint: { type: 'as-late-as-possible', date: at('2027-12-31 17:00') }, durationType: 'fixed-units' },
  },
  ['A SS+16 B', 'P1EWCC-PWP01-A1010 FS B'],
  {
    resources: [{ id: 'R', code: 'CRANE', name: 'Crane', type: 'equipment', unit: 'h', pricePerUnit: 1 }],
    assignments: ['id-A', 'id-B'].map((activityId, place) => ({
      id: activityId,
      ...{ activityId, resourceId: 'R', actualQty: 0, actualCost: 0 },
      ...(place === 0 ? { budgetQty: 1, budgetCost: 1_234_567 } : { budgetQty: 0.25, budgetCost: 999.25 }),
      ...{ remainingQty: 0, remainingCost: -98_765_432 },
    })),
  },
);

test.each<Partial<DisplayPrefs>>([
  {},
  { dateFormat: 'dd-Mmm-yyyy', showTime: true, decimals: 3 },
  { dateFormat: 'yyyy-mm-dd', durationUnit: 'h', currency: 'AED', currencyDecimals: 2 },
])('no cell of any column is longer than the longest text that is told of it, with %j', (prefs) => {
  applyDisplayPrefs(prefs);
  const context = columnContext(project);
  // The 0 stands in for an empty list, whose maximum would be -Infinity and would fail a column
  // with nothing but empty cells.
  const lengthOf = (texts: readonly string[]) => Math.max(0, ...texts.map(({ length }) => length));
  const tooShort = columnsFor(project).filter((column) => {
    const cells = project.activities.map((activity) => cellText(column, activity, context));
    return lengthOf(longestTexts(column, project.activities, context)) < lengthOf(cells);
  });
  expect(tooShort.map(({ label }) => label)).toEqual([]);
});
