/*
 * Checks how a new activity is first proposed as a plan and then added to a schedule with its
 * links and assignments. The first test adds the proposal of proposedActivity as it is; the others
 * replace some of its fields before addPlannedActivity gets it. No scheduling run comes in
 * between, so hours, lags and costs have to follow from the plan and the schedule alone.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { at, exampleProject, linkTexts } from '../schedule/example-project.fixture';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { addPlannedActivity, proposedActivity } from './activity-plan';

const crew: Resource = { id: 'crew', code: 'CREW', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 25 };

/** The calendar of A1000 has days of 10 hours. */
function project(rest: Partial<Schedule> = {}): Schedule {
  // The two calendars tell by the hours whose day was used: 8 for the standard one, 10 for the
  // long one.
  const calendars = [standardCalendar(), { ...standardCalendar(), id: 'long', hoursPerDay: 10 }];
  const activities = { A1000: { wbsId: 'w', calendarId: 'long' }, A2000: {}, A3000: {} };
  return exampleProject(activities, [], { calendars, resources: [crew], ...rest });
}

test('as proposed, a new activity follows the selected one in its WBS node', () => {
  const schedule = project();
  // The 0 stands for the present and would become the start only if there were no data date. The
  // 50 hours below are 5 days of 10 hours, by the calendar taken over from A1000.
  const added = addPlannedActivity(schedule, proposedActivity(schedule, schedule.activities[0]), 0);
  const fields = {
    code: 'A1010',
    wbsId: 'w',
    calendarId: 'long',
    start: schedule.dataDate,
    remainingDurationHours: 50,
  };
  expect(added.activities.at(-1)).toMatchObject(fields);
  expect(linkTexts(added)).toEqual(['A1000 FS A1010']);
});

test('links and resources come with it, but for those that have gone since', () => {
  const schedule = project();
  const plan = {
    ...proposedActivity(schedule, schedule.activities[0]),
    predecessors: [
      { id: 'id-A2000', type: 'SS', lagDays: 2 } as const,
      { id: 'gone', type: 'FS', lagDays: 0 } as const,
    ],
    successors: [{ id: 'id-A3000', type: 'FF', lagDays: -1 } as const],
    resources: [
      { id: 'crew', units: 8 },
      { id: 'gone', units: 1 },
    ],
  };
  const added = addPlannedActivity(schedule, plan, 0);
  // Each lag is counted in days of the predecessor: 2 × 8 = 16 hours after A2000, but -1 × 10
  // hours after the new activity, which has the long calendar.
  expect(linkTexts(added)).toEqual(['A2000 SS+16 A1010', 'A1010 FF-10 A3000']);
  const figures = { budgetQty: 8, remainingQty: 8, actualQty: 0, budgetCost: 200, remainingCost: 200, actualCost: 0 };
  expect(added.assignments).toEqual([{ id: expect.any(String), activityId: plan.id, resourceId: 'crew', ...figures }]);
});

test('whoever works on it costs the price of the day on which the work before it lets it begin', () => {
  const rates = [{ from: at('2026-04-01'), pricePerUnit: 30 }];
  const A = { start: at('2026-03-30 08:00'), finish: at('2026-04-02 17:00') };
  const schedule = exampleProject({ A }, [], { dataDate: at('2026-03-02 08:00'), resources: [{ ...crew, rates }] });
  const plan = { ...proposedActivity(schedule, schedule.activities[0]), resources: [{ id: 'crew', units: 8 }] };
  const beside = { ...plan, predecessors: [{ id: 'id-A', type: 'SS', lagDays: 0 } as const] };
  // The first plan waits for the finish of A on 2 April, when the rate is 30: 8 × 30 = 240. The
  // second waits only for its start on 30 March, before that rate applies: 8 × 25 = 200. The data
  // date is earlier than both, so it decides nothing.
  const costs = [plan, beside].map((one) => addPlannedActivity(schedule, one, 0).assignments[0].budgetCost);
  expect(costs).toEqual([240, 200]);
});

test('a milestone takes no time, and without calendars a day has eight hours', () => {
  const schedule = project({ calendars: [], defaultCalendarId: null });
  const plan = { ...proposedActivity(schedule, null), durationDays: 3 };
  // Three days without any calendar are 3 × 8 = 24 hours, while the milestone drops the planned
  // duration.
  const hours = (type: 'task' | 'finish-milestone') =>
    addPlannedActivity(schedule, { ...plan, type }, 0).activities.at(-1)!.originalDurationHours;
  expect([plan.predecessors, plan.calendarId, hours('task'), hours('finish-milestone')]).toEqual([[], null, 24, 0]);
});

test('while several projects are open, it belongs to the one whose WBS it stands in', () => {
  const node = (id: string) => ({ id, parentId: null, code: id, name: id, seq: 1 });
  const member = (key: string) => ({ key, copies: [], code: key, name: key, rest: {} });
  const schedule = project({
    wbs: [node('p1~root'), node('p2~root')],
    projects: [member('p1'), member('p2')],
  });
  // No activity is selected, so only the WBS node put into the plan can point to p2.
  const added = addPlannedActivity(schedule, { ...proposedActivity(schedule, null), wbsId: 'p2~root' }, 0);
  expect(added.activities.at(-1)!.projectId).toBe('p2');
});
