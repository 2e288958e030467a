/*
 * Checks what is judged about a finished schedule: its quality metrics, the issues that thresholds
 * raise, and the scores of its risks. Small example projects put values just inside and outside
 * the limits, so a case that moves to the other side points to the rule that changed.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { defaultRiskMatrix, riskHeatMap, scoreRisk } from './risk';
import { checkSchedule } from './schedule-check';
import { applyThresholds } from './thresholds';

const row = (values: Record<string, string>): RegisterRow => ({ id: 'row', activityId: null, values });
const metric = (schedule: Schedule, id: string) => checkSchedule(schedule).metrics.find((one) => one.id === id)!;

test('the fourteen points of a schedule', () => {
  // The summary S is left out, so shares of activities are out of 3 and shares of links out of 2.
  // B and M both last 400 hours, yet only one counts as too long.
  const schedule = exampleProject(
    {
      A: { totalFloatHours: 400, critical: true },
      B: { totalFloatHours: -8, hours: 400, constraint: { type: 'start-on', date: null } },
      M: { type: 'milestone', hours: 400 },
      S: { type: 'wbs-summary' },
    },
    ['A FS+8 B', 'B SS-8 M'],
  );
  const { checked, metrics } = checkSchedule(schedule);
  expect(checked).toBe(3);
  expect(metrics.map(({ id, value, percent, pass }) => [id, value, percent, pass])).toEqual([
    ['logic', 2, 66.7, false],
    ['leads', 1, 50, false],
    ['lags', 1, 50, false],
    ['relTypes', 1, 50, false],
    ['hardConstraints', 1, 33.3, false],
    ['highFloat', 1, 33.3, false],
    ['negFloat', 1, 33.3, false],
    ['highDuration', 1, 33.3, false],
    ['invalidDates', 0, 0, true],
    ['resources', 0, 0, true],
    ['missed', 0, 0, true],
    ['criticalPath', 1, null, true],
    ['cpli', 0, null, false],
    ['bei', 1, null, true],
  ]);
  // A lead is reported at the successor of its link.
  expect(metrics[1].activityIds).toEqual(['id-M']);
});

test('what was due by the baseline has to be finished within half a day of it', () => {
  const baselineFinish = at('2026-03-04 17:00');
  const finished = (time: string) => ({ status: 'complete', baselineFinish, actualFinish: at(time) }) as const;
  const schedule = exampleProject({
    A: finished('2026-03-05 04:00'),
    B: finished('2026-03-05 06:00'),
    C: { baselineFinish },
  });
  // A is 11 hours late and passes, B is 13 hours late and does not; C is due but unfinished.
  expect(metric(schedule, 'missed').activityIds).toEqual(['id-B', 'id-C']);
  expect(metric(schedule, 'bei').value).toBe(0.67);
  expect(metric({ ...schedule, dataDate: null }, 'bei').value).toBe(1);
});

test('activities outside a threshold become issues, once', () => {
  const node = (id: string, code: string) => ({ id, parentId: null, code, name: '', seq: 0 });
  const activities = {
    A: { wbsId: 'x', totalFloatHours: -28, start: at('2026-03-12 08:00') },
    B: { wbsId: 'y', totalFloatHours: -28 },
    C: { wbsId: 'x', totalFloatHours: -28, start: at('2026-03-13 08:00') },
    D: { wbsId: 'x', totalFloatHours: 900 },
  };
  // At 8 hours a day, -28 hours are -3.5 days, below the limit of -2. Only A is caught: B lies
  // under 1.10, which is not part of 1.1, C starts a day too late, and D has no upper limit to
  // exceed. The last date includes its whole day, as A starts at 08:00 on it.
  const threshold = {
    Parameter: 'Total Float',
    'Lower Threshold': '-2 d',
    'Upper Threshold': 'n/a',
    WBS: '1.1',
    'To Date': '2026-03-12',
  };
  // One threshold that works, one that is switched off, and one whose date cannot be read and is
  // reported.
  const thresholds = [threshold, { ...threshold, Status: 'Disabled' }, { ...threshold, 'To Date': 'Easter' }].map(row);
  const schedule = exampleProject(activities, [], {
    wbs: [node('x', '1.1'), node('y', '1.10')],
    registers: { thresholds },
  });
  const result = applyThresholds(schedule);
  expect(result).toMatchObject({ created: 1, checked: 2, unreadable: ['To Date: Easter'] });
  expect(result.schedule.registers?.issues?.[0].values).toMatchObject({
    'Issue Name': 'Total Float -3.5 on A',
    Notes: 'Raised by threshold: Total Float outside -2 … +∞',
  });
  // A second run finds its issue already there and returns the very same object, not a copy.
  expect(applyThresholds(result.schedule).schedule).toBe(result.schedule);
});

// Levels count from 0, while a bare number such as 4 counts from 1 and gives level 3. So 0 means
// nothing, but 0% is the lowest level.
test.each([
  ['High', 3],
  ['h', 3],
  ['4', 3],
  ['55%', 3],
  ['60', 3],
  ['35 %', 2],
  ['0%', 0],
  ['0', null],
  ['', null],
  ['soon', null],
])('a probability of "%s" is level %s', (text, level) => {
  expect(scoreRisk(row({ Probability: text }), defaultRiskMatrix).probability).toBe(level);
});

// The worse of the two impacts decides: Low alone would be level 1, but $300,000 lifts it to 3. A
// number with an unknown unit is not read as a bare number.
test.each([
  ['20', '', 2],
  ['8 weeks', '', 3],
  ['vh', '', 4],
  ['Low', '$300,000', 3],
  ['', '$2M', 4],
  ['', '60k EUR', 2],
  ['5 apples', '3 pieces', null],
])('an impact of "%s" and "%s" is level %s', (delay, cost, level) => {
  const risk = row({ 'Impact (Schedule)': delay, 'Impact (Cost)': cost });
  expect(scoreRisk(risk, defaultRiskMatrix).impact).toBe(level);
});

test('probability and impact give the score, and the heat map counts them', () => {
  const risk = (Probability: string, impact: string) => row({ Probability, 'Impact (Schedule)': impact });
  const risks = [risk('High', 'High'), risk('Low', 'Low'), risk('5', 'Very Low'), risk('', 'High')];
  const scores = risks.map((one) => scoreRisk(one, defaultRiskMatrix));
  // The score multiplies both levels counted from 1: High and High give 4 × 4 = 16, while 5 and
  // Very Low give 5 × 1.
  expect(scores.map(({ score, band }) => [score, band])).toEqual([
    [16, 'high'],
    [4, 'low'],
    [5, 'medium'],
    [null, null],
  ]);
  const map = riskHeatMap(exampleProject({}, [], { registers: { risks } }));
  // Probability is the first index and impact the second; the risk without a probability is
  // counted apart.
  expect([map.counts[3][3], map.counts[4][0], map.unscored]).toEqual([1, 1, 1]);
});
