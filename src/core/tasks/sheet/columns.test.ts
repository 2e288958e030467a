/*
 * Checks the texts of the sheet's columns on one small project, then the day counts of variances,
 * then which columns a table shows. The first part builds the context and rows from the project
 * and reads one column over all rows, so each case lists its texts from top to bottom.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../../calendar/calendar';
import { at, exampleAssignment, exampleProject } from '../../schedule/example-project.fixture';
import { varianceDaysText } from './cell-texts';
import { columnByKey } from './columns';
import { buildSheetContext } from './sheet-context';
import { sheetOptions } from './sheet-options.fixture';
import { buildSheetRows } from './sheet-rows';
import { tableColumnKeys } from './tables';

/**
 * The comma in the name shows that resource names are not quoted or split in their cell.
 */
const crew = { id: 'r', code: 'r', name: 'Crew, night', type: 'labor', unit: 'h', pricePerUnit: 10 } as const;
/**
 * The task "elsewhere" hangs under a WBS that does not exist. It gets no row, and its link to B
 * must not show up among the predecessors.
 */
const project = exampleProject(
  {
    // Two of six working days of the baseline lie before the data date.
    A: {
      wbsId: 'S',
      start: at('2026-03-05 08:00'),
      finish: at('2026-03-16 08:00'),
      baselineStart: at('2026-03-05 08:00'),
      baselineFinish: at('2026-03-13 08:00'),
      status: 'in-progress',
      percentComplete: 40,
      remainingDurationHours: 28,
    },
    B: { wbsId: 'S', type: 'milestone', hours: 8, calendarId: 'std', userFields: { Zone: 'North', Due: '2026-03-05' } },
    elsewhere: { wbsId: 'gone' },
  },
  ['A SS+16 B', 'elsewhere FS B'],
  {
    wbs: [{ id: 'S', parentId: null, code: 'S', name: 'Summary', seq: 0 }],
    resources: [crew],
    assignments: [
      exampleAssignment('A', 'r', {
        units: 0.5,
        budgetCost: 1000,
        actualCost: 500,
        remainingCost: 480,
        budgetQty: 100,
      }),
    ],
    projectSettings: { currency: '€' },
    udfDefs: [
      { name: 'Due', type: 'date' },
      { name: 'Price', type: 'cost', formula: '[Original Duration] * 2' },
    ],
  },
);

// The task A is 40% complete, so of a budget of 1000 it has earned 400. Planned by the data date
// are two of six days, 333.33. With 500 spent, cv is 400 - 500 = -100, eac is 1000 * 500 / 400 =
// 1250 and vac is 1000 - 1250 = -250. The cost is 500 + 480 = 980, 20 below the baseline. Of the
// five days 28 hours or 3.5 days remain, which leaves 1.5 done.
test.each([
  // The summary task, then the milestone, which has no date yet and stands first, and the task under way.
  ['start', 'Thu 05/03/26', 'NA', 'Thu 05/03/26'],
  ['duration', '7 days', '0 days', '5 days'],
  ['actualDur', '2.33 days', '0 days', '1.5 days'],
  ['finishVar', '1 day', '0 days', '1 day'],
  ['pred', '', '3SS+2 days', ''],
  ['succ', '', '', '2SS+2 days'],
  ['res', '', '', 'Crew, night[50%]'],
  ['costVar', '€-20.00', '€0.00', '€-20.00'],
  ['bcws', '€333.33', '€0.00', '€333.33'],
  ['bcwp', '€400.00', '€0.00', '€400.00'],
  ['cv', '€-100.00', '€0.00', '€-100.00'],
  ['eac', '€1,250.00', '€0.00', '€1,250.00'],
  ['vac', '€-250.00', '€0.00', '€-250.00'],
  ['workVar', '-100 hrs', '0 hrs', '-100 hrs'],
  ['priority', '500', '500', '500'],
  ['calendar', '', 'Standard 5-day', 'None'],
  ['type', '', 'Fixed Units', 'Fixed Units'],
  ['udf:Zone', '', 'North', ''],
  ['udf:Due', '', 'Thu 05/03/26', ''],
  ['udf:Price', '', '€2.00', '€10.00'],
])('%s', (key, ...expected) => {
  const context = buildSheetContext(project);
  const column = columnByKey(key)!;
  // Comparing the whole array also fixes the number and order of the rows.
  expect(buildSheetRows(context, sheetOptions).map((row) => column.text(row, context))).toEqual(expected);
});

// Variances count working time: Friday to Monday is one day despite the weekend, and a date
// without an hour still compares by its day.
test.each([
  ['from Friday to Monday', '2026-03-06 17:00', '2026-03-09 17:00', '1 day'],
  ['from Monday to Tuesday', '2026-03-09 17:00', '2026-03-10 17:00', '1 day'],
  ['by half a day', '2026-03-09 12:00', '2026-03-09 17:00', '0.5 days'],
  ['back over a holiday', '2026-03-12 17:00', '2026-03-10 17:00', '-1 day'],
  ['to the same day, without an hour', '2026-03-10 17:00', '2026-03-10', '0 days'],
  ['from a day without an hour', '2026-03-06', '2026-03-09 17:00', '1 day'],
])('a finish that slips %s', (_, baseline, finish, text) => {
  // The holiday is the Wednesday between the two dates of the fourth case, so going back from
  // Thursday to Tuesday is one day and not two.
  const calendars = [{ ...standardCalendar(), holidays: [at('2026-03-11')] }];
  const context = buildSheetContext(exampleProject({}, [], { calendars }));
  // The empty owner names neither a task nor a project of its own.
  expect(varianceDaysText(at(finish), at(baseline), context, {})).toBe(text);
});

test('a table has its columns and those that were added, but for the hidden ones; the name always stays', () => {
  // The name is hidden here on purpose and is still expected first. The cost is listed as added,
  // yet expected once and ahead of the work, while the custom field comes last.
  const changes = { extraCols: { summary: ['udf:Zone', 'cost'] }, hiddenCols: { summary: ['name', 'id', 'start'] } };
  expect(tableColumnKeys('summary', changes)).toEqual([
    'name',
    'duration',
    'finish',
    'pct',
    'cost',
    'work',
    'udf:Zone',
  ]);
});
