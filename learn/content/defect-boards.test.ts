/*
 * Recalculates the total floats of the first defect board from its own rows and compares them with
 * the printed ones. The cells are parsed into activities, a forward pass collects early finishes,
 * and a backward pass turns them into late dates and floats. Both passes need each predecessor to
 * stand above its successors.
 */
import { expect, test } from 'vitest';
import { DEFECTS } from './defect-boards';

/** The working days of the project after the civil works, as the board's introduction tells. */
const afterCivilWorks = 240;

test('the floats of the civil works follow from the rows that the learner sees', () => {
  const rows = DEFECTS[0].rows.map(({ c }) => c.map((cell) => cell.replace(/<\/?b>/g, '').replaceAll('−', '-')));
  // Finished rows drop out, and progress shrinks a duration to what is left: 18 days at 90% leave
  // 2.
  const activities = rows
    .filter(([, , , , , , , progress]) => progress !== '100')
    .map(([id, , duration, before, calendar, constraint, float, progress]) => ({
      id,
      left: Math.round(Number.parseInt(duration, 10) * (1 - Number(progress.split(' ').at(-1)) / 100)),
      week: Number.parseInt(calendar, 10),
      links: [...before.matchAll(/(C\d+)(?: FS(-\d+)d)?/g)].map(([, from, lag = '0']) => ({ from, lag: Number(lag) })),
      pinned: constraint === '—' ? undefined : Number(constraint.match(/\d+/)) - 1,
      float,
    }));

  const finish: Record<string, number> = {};
  for (const { id, left, week, links, pinned } of activities) {
    // Links to finished work have no entry in `finish` and hold nothing, so C1020 starts on day 0.
    const starts = links.filter(({ from }) => from in finish).map(({ from, lag }) => move(finish[from], lag, 6));
    finish[id] = move(pinned ?? Math.max(0, ...starts), left, week);
  }

  const lateStart: Record<string, number> = {};
  const floats: Record<string, string> = {};
  for (const { id, left, week, pinned } of activities.toReversed()) {
    const limits = activities.flatMap((next) =>
      next.links.filter(({ from }) => from === id).map(({ lag }) => move(lateStart[next.id], -lag, 6)),
    );
    const end = id === 'C1170' ? finish.C1170 : move(finish.C1170, afterCivilWorks, 6);
    const lateFinish = Math.min(end, ...limits);
    lateStart[id] = pinned ?? move(lateFinish, -left, week);
    // C1030 ends at 6 and may end at 7, but day 6 is a Sunday, so its float is 0d.
    floats[id] = `${pinned === undefined ? daysBetween(finish[id], lateFinish, week) : 0}d`;
  }
  expect(floats).toEqual(Object.fromEntries(activities.map(({ id, float }) => [id, float])));
});

/** Day 0 is Monday 1 September; a week of six days leaves out Sunday. */
function isWorked(day: number, week: number): boolean {
  return week === 7 || day % 7 !== 6;
}

function move(day: number, days: number, week: number): number {
  let [at, left] = [day, Math.abs(days)];
  while (left > 0) {
    // A position is the morning of its day, so going back tests the day before: four days back
    // from 62 is 58.
    if (isWorked(days > 0 ? at : at - 1, week)) left--;
    at += Math.sign(days);
  }
  return at;
}

function daysBetween(from: number, to: number, week: number): number {
  const days = Array.from({ length: Math.abs(to - from) }, (_, place) => Math.min(from, to) + place);
  return Math.sign(to - from) * days.filter((day) => isWorked(day, week)).length;
}
