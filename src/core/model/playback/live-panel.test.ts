import { describe, expect, test } from 'vitest';
import { randomNumbers } from '../../../basics/random-numbers.fixture';
import { dayMs } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { livePanelReader } from './live-panel';
import { activityPhaseAt } from './phases';
import { plannedEarnedAt } from './planned-earned';

const days = (start: number, finish: number) => ({ start: start * dayMs, finish: finish * dayMs });

describe('planned and earned progress', () => {
  /** The rule, one activity after the other. */
  function searched({ activities, dataDate }: Schedule, time: number) {
    const sums = { weight: 0, planned: 0, earned: 0 };
    for (const activity of activities.filter(({ type }) => type !== 'wbs-summary')) {
      const weight = Math.max(1, activity.originalDurationHours ?? 8);
      const byDates = activityPhaseAt(activity, time, 'current').progress;
      const reported = activity.percentComplete / 100;
      const isReported = dataDate !== null && time >= dataDate;
      const earned = !isReported ? byDates : time > dataDate ? Math.max(reported, byDates) : reported;
      sums.weight += weight;
      sums.planned += weight * activityPhaseAt(activity, time, 'baseline').progress;
      sums.earned += weight * earned;
    }
    return { planned: sums.planned / sums.weight, earned: sums.earned / sums.weight };
  }

  test('are the weighted sums over all activities, at any time and in any order', () => {
    const random = randomNumbers(7);
    const pick = (count: number) => Math.floor(random() * count);
    const date = () => (pick(12) === 0 ? null : pick(30));
    const activity = (): Partial<Activity> => ({
      start: date(),
      finish: date(),
      baselineStart: pick(3) === 0 ? null : date(),
      baselineFinish: pick(3) === 0 ? null : date(),
      originalDurationHours: [null, 0, 8, 40][pick(4)],
      percentComplete: [0, 30, 100][pick(3)],
      type: pick(8) === 0 ? 'wbs-summary' : 'task',
    });
    for (const dataDate of [null, 0, 12]) {
      const activities = Object.fromEntries(Array.from({ length: 40 }, (_, code) => [code, activity()]));
      const schedule = exampleProject(activities, [], { dataDate });
      for (const time of [12, ...Array.from({ length: 60 }, () => pick(68) / 2 - 2)]) {
        const { planned, earned } = plannedEarnedAt(schedule, time);
        const expected = searched(schedule, time);
        expect(planned).toBeCloseTo(expected.planned, 12);
        expect(earned).toBeCloseTo(expected.earned, 12);
      }
    }
  });

  test('are nothing without work', () => {
    expect(plannedEarnedAt(exampleProject({ A: { type: 'wbs-summary', ...days(0, 9) } }), 5 * dayMs)).toEqual({
      planned: 0,
      earned: 0,
    });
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
    const links = [link('a', 'Half'), link('a', 'Done'), link('a', 'gone'), link('b', 'Far'), link('c', 'gone')];
    const placed = (day: number, source: 'current' | 'baseline') => {
      const panel = livePanelAt(schedule, links, day * dayMs, source, 'off')!;
      return `${panel.placed} of ${panel.total}`;
    };
    expect([3, 4, 6].map((day) => placed(day, 'current'))).toEqual(['0 of 2', '1 of 2', '2 of 2']);
    expect(placed(6, 'baseline')).toBe('1 of 2');
  });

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
