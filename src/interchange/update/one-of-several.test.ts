/*
 * Takes three projects that are open together through a month of work on the first: a new
 * baseline, progress, an update from a file, renumbering, scheduling and levelling. The projects
 * are merged for what concerns them jointly and split again for the update, which gets the first
 * one alone. At the end the two others are compared with their state before the merge, leaving out
 * only what scheduling and levelling may move.
 */
import { expect, test } from 'vitest';
import { fieldsWith } from '../../basics/traits';
import { standardCalendar } from '../../core/calendar/calendar';
import { renumberActivities } from '../../core/edits/activity-sets';
import { withDataDate } from '../../core/edits/data-date';
import { progressToDataDate } from '../../core/edits/progress-as-planned';
import { levelResources } from '../../core/engine/leveling';
import { scheduleProject } from '../../core/engine/schedule-project';
import { mergeProjects } from '../../core/merged-projects/merge';
import { splitProjects } from '../../core/merged-projects/split';
import { activityFields } from '../../core/schedule/activity-fields';
import {
  at,
  exampleAssignment,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { assignBaselineByCode } from './baseline-from-file';
import { withCarriedOver } from './carry-over';

/** Work for a month of a project that is open with others: what is done to one must not reach its neighbours. */
test('a month of work on one of three projects leaves the two others what is theirs', () => {
  // All three use the same Activity IDs and the same resource id W1, but differ in hours per day,
  // data date and price. A value that leaks from one project into another therefore shows in the
  // final comparison.
  const project = (code: string, hoursPerDay: number, dataDate: string, price: number): Schedule => {
    const agreed = { baselineStart: at('2026-03-01'), baselineFinish: at('2026-03-20') };
    const opened = exampleProject({ A10: agreed, A20: agreed }, ['A10 FS A20'], {
      projectCode: code,
      dataDate: at(dataDate),
      sourceFormat: 'xer',
      baselineInfo: { name: `Contract ${code}`, dataDate: at('2026-01-05'), assignedAt: '', matched: 2, missing: 0 },
      calendars: [{ ...standardCalendar(), hoursPerDay }],
      resources: [exampleResource('W1', { name: 'Worker', maxUnitsPerHour: 1, pricePerUnit: price })],
      assignments: [exampleAssignment('A20', 'W1', { budgetQty: 40, remainingQty: 40, remainingCost: 40 * price })],
    });
    return scheduleProject(opened).schedule;
  };
  const copies = (id: string) => [{ place: 'browser', id, version: 1 }];
  const together = (schedules: readonly Schedule[]) =>
    mergeProjects(schedules.map((schedule, place) => ({ schedule, copies: copies(`stored-${place}`) })));
  const apart = (merged: Schedule) => splitProjects(merged).map(({ schedule }) => schedule);
  const before = [
    project('TOWER-MAR', 8, '2026-03-09 08:00', 10),
    project('HALL', 10, '2026-03-02 08:00', 40),
    project('ROAD', 11, '2026-04-07 08:00', 25),
  ];

  let merged = together(before);
  // Merged ids carry the key of their project, so this link leads from A20 of the tower, p1, to
  // A20 of the hall, p2. It crosses a project border and has to survive both splits.
  merged.relationships.push({ id: 'x', predecessorId: 'p1~id-A20', successorId: 'p2~id-A20', type: 'FS', lagHours: 0 });
  merged = scheduleProject(merged).schedule;
  const issue = exampleProject({ A10: { start: at('2026-03-02'), finish: at('2026-03-06') } }, [], {
    projectCode: 'TOWER-MAR',
  });
  merged = assignBaselineByCode(merged, issue).schedule;
  // Only p1 is chosen, so the data dates of the hall and the road must stay at 2 March and 7
  // April.
  merged = progressToDataDate(withDataDate(merged, at('2026-03-16 08:00'), { chosen: new Set(['p1']) }), [
    'p1~id-A10',
  ]).schedule;
  const [tower, ...others] = apart(merged);
  // The issue has A10 but no A20, which makes one activity matched and one missing.
  expect(tower).toMatchObject({ dataDate: at('2026-03-16 08:00'), baselineInfo: { matched: 1, missing: 1 } });

  const next = exampleProject({ A10: { id: 'new-1' }, A20: { id: 'new-2', hours: 80 } }, [], {
    projectCode: 'TOWER-APR',
    projectId: '2',
    dataDate: at('2026-04-06 08:00'),
    sourceFormat: 'xer',
    sourceXer: { PROJECT: [{ proj_id: '2' }], TASK: [{ task_id: 'new-2', task_code: 'A20' }] },
    resources: tower.resources,
    assignments: [exampleAssignment('A20', 'W1', { activityId: 'new-2', budgetQty: 80, remainingQty: 80 })],
  });
  // The file has another project code, another Project ID and new activity ids, so the activities
  // have to be recognised by A10 and A20.
  const updated = withCarriedOver(tower, next);
  // The activities of the tower become T1 and T2. From here on its work can be told from the A20
  // of the others.
  const renumbered = renumberActivities(
    updated,
    updated.activities.map(({ id }) => id),
    { prefix: 'T', start: 1, increment: 1, width: 1 },
  ).schedule;
  merged = scheduleProject(together([renumbered, ...others])).schedule;

  const isInTwoPlaces = ({ activities }: Schedule) => {
    const shifts = activities.filter(({ code }) => code === 'T2' || code === 'A20');
    // Sorted by start, it is enough to compare neighbours: if any two shifts overlap, some shift
    // also starts before the one just ahead of it has finished. A start at the very finish is no
    // overlap.
    const inOrder = shifts.sort((a, b) => a.start! - b.start!);
    return inOrder.some(({ start }, place) => place > 0 && start! < inOrder[place - 1].finish!);
  };
  // The worker has to be double-booked first, or the check after levelling would prove nothing.
  expect(isInTwoPlaces(merged)).toBe(true);
  merged = levelResources(merged).schedule;
  expect(isInTwoPlaces(merged)).toBe(false);

  // Scheduling and levelling may change these fields in any of the projects, so they are no sign
  // of a leak.
  const moved = new Set<string>(['start', 'finish', ...fieldsWith(activityFields, 'run')]);
  const isKept = ([field]: [string, unknown]) => !moved.has(field);
  // The link added above may leave a trace in a neighbour after the split, so external links are
  // set aside. Everything else, such as resources with their prices, calendars and baseline
  // details, has to be equal.
  const asTheyWere = ({ activities, relationships, externalRelationships: _link, ...own }: Schedule) => ({
    ...own,
    activities: activities.map((activity) => Object.fromEntries(Object.entries(activity).filter(isKept))),
    links: linkTexts({ ...own, activities, relationships }),
  });
  const after = apart(merged);
  expect(after.slice(1).map(asTheyWere)).toEqual(before.slice(1).map(asTheyWere));
  // Merging again must restore the link between the projects, now from T2, the new number of the
  // tower's A20.
  expect(linkTexts(together(after))).toContain('T2 FS A20');
});
