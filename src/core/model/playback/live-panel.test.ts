/*
 * Checks plannedEarnedAt on its own and then the reader that builds the live panel from it. The
 * expected figures are worked by hand in days and hours, so a change to weights, phases or
 * rounding shows up as a wrong number. The panel tests share one schedule and one reader, and what
 * the reader remembers therefore carries over from call to call.
 */
import { describe, expect, test } from 'vitest';
import { dayMs } from '../../../basics/time';
import { twentyFourHourCalendar } from '../../calendar/calendar';
import type { Activity } from '../../schedule/activity';
import { exampleProject } from '../../schedule/example-project.fixture';
import { livePanelReader } from './live-panel';
import { plannedEarnedAt } from './planned-earned';

const days = (start: number, finish: number) => ({ start: start * dayMs, finish: finish * dayMs });

describe('planned and earned progress', () => {
  // The weights are 31, 8 and 1 hours, as a duration of zero is raised to one, and the summary's
  // 500 do not count. That makes the 40 by which the expected hours are divided.
  const activities = {
    Ahead: { ...days(0, 10), originalDurationHours: 31, percentComplete: 80 },
    // Without a duration it counts as a day of eight hours.
    Behind: {
      ...days(0, 10),
      originalDurationHours: null,
      percentComplete: 20,
      baselineStart: 10 * dayMs,
      baselineFinish: 20 * dayMs,
    },
    Undated: { originalDurationHours: 0 },
    Phase: { ...days(0, 1), type: 'wbs-summary' as const, originalDurationHours: 500 },
  };

  // On day 6, Ahead keeps its reported 80 percent, 24.8 of 31 hours, over the 60 percent by dates,
  // while Behind rises from its reported 20 to 60 percent, 4.8 of 8. By day 20 the undated hour is
  // still open, which leaves 39 of 40.
  test.each([
    ['before the data date, by the dates', 5, 4, 12.4, 12.4 + 3.2],
    ['on the data date, as reported', 5, 5, 15.5, 24.8 + 1.6],
    ['after the data date, by what is larger', 5, 6, 18.6, 24.8 + 4.8],
    ['at the end, but for what has no dates', 5, 20, 39, 39],
    ['without a data date, by the dates', null, 5, 15.5, 15.5 + 4],
  ])('count %s', (_, dataDay, day, planned, earned) => {
    const calendars = [twentyFourHourCalendar('std')];
    // A null data date has to stay null here, since a product with null would give day 0.
    const schedule = exampleProject(activities, [], { dataDate: dataDay && dataDay * dayMs, calendars });
    const shares = plannedEarnedAt(schedule, schedule.activities, day * dayMs);
    expect(shares.planned).toBeCloseTo(planned / 40, 12);
    expect(shares.earned).toBeCloseTo(earned / 40, 12);
  });

  // The weights add up to zero, and a division by them would give NaN.
  test('are nothing without work', () => {
    const schedule = exampleProject({ A: { type: 'wbs-summary', ...days(0, 9) } });
    expect(plannedEarnedAt(schedule, schedule.activities, 5 * dayMs)).toEqual({ planned: 0, earned: 0 });
  });
});

describe('the live panel', () => {
  const livePanelAt = livePanelReader();
  const schedule = exampleProject({
    Done: days(0, 4),
    Begun: days(4, 14),
    Urgent: { ...days(4.5, 14.5), critical: true },
    Half: days(0, 10),
    Same: days(0, 10),
    Far: { ...days(2, 6), baselineStart: 20 * dayMs, baselineFinish: 30 * dayMs },
  });
  const link = (elementId: string, code: string) => ({ elementId, activityId: `id-${code}`, profileId: 'install' });

  // On day 5, Begun is a tenth done and falls out of the four rows, yet it is in the count of
  // five. Half stays before Same because only a larger progress moves a row up. The span of 14.5
  // days rounds to 15, and counting the first day makes 16.
  test('names critical work first, then what is furthest, and counts all', () => {
    const panel = livePanelAt(schedule, [], 5 * dayMs, 'current', 'off')!;
    expect(panel.active.map(({ code, progress }) => [code, progress])).toEqual([
      ['Urgent', 0.05],
      ['Far', 0.75],
      ['Half', 0.5],
      ['Same', 0.5],
    ]);
    expect(panel).toMatchObject({ activeCount: 5, day: 6, days: 16, mode: 'Example' });
    expect(livePanelAt(schedule, [], 40 * dayMs, 'current', 'paused')).toMatchObject({
      activeCount: 0,
      day: 41,
      mode: 'Tour paused · you have control',
    });
  });

  test('counts an element as placed by its last link that leads anywhere, by the chosen dates', () => {
    // Element a follows Done, since its later link leads nowhere, and c drops out of the total.
    // Done finishes on day 4 and Far on day 6, or on day 30 by the baseline.
    const links = [link('a', 'Half'), link('a', 'Done'), link('a', 'gone'), link('b', 'Far'), link('c', 'gone')];
    const placed = (day: number, source: 'current' | 'baseline') => {
      const panel = livePanelAt(schedule, links, day * dayMs, source, 'off')!;
      return `${panel.placed} of ${panel.total}`;
    };
    expect([3, 4, 6].map((day) => placed(day, 'current'))).toEqual(['0 of 2', '1 of 2', '2 of 2']);
    expect(placed(6, 'baseline')).toBe('1 of 2');
  });

  // A new name leaves the remembered finish times valid but must still reach the rows. A new
  // finish must replace those times: with day 8, Half is placed on day 9 and Same is the first row
  // at 0.9.
  test('follows each edit', () => {
    const panelOf = (half: Partial<Activity>) => {
      const activities = schedule.activities.map((one) => (one.code === 'Half' ? { ...one, ...half } : one));
      const panel = livePanelAt({ ...schedule, activities }, [link('a', 'Half')], 9 * dayMs, 'current', 'off')!;
      return [panel.placed, panel.active.find(({ progress }) => progress === 0.9)?.name];
    };
    expect(panelOf({ name: 'Renamed' })).toEqual([0, 'Renamed']);
    expect(panelOf({ finish: 8 * dayMs })).toEqual([1, 'Activity Same']);
  });

  test('has nothing to show without dates', () => {
    expect(livePanelAt(exampleProject({ A: {} }), [], 0, 'current', 'off')).toBeNull();
  });
});
