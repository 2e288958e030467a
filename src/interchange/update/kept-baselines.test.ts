/*
 * Tests that what was agreed on an activity, its baseline dates and cost, follows the work itself
 * through renumbering, cutting and pasting, storing and updates from files. The helpers build a
 * project of four activities with one baseline, and issues of it under other ids. The cases change
 * such a project and then compare what the activities carry as in force with what the stored
 * baseline says of them. Within a test each step works on the result of the one before, so their
 * order matters.
 */
import { expect, test } from 'vitest';
import {
  copyActivitySet,
  cutActivitySet,
  deleteActivities,
  pasteActivitySet,
  renumberActivities,
} from '../../core/edits/activity-sets';
import { assignBaseline, createBaseline, refreshBaseline, setBaseline } from '../../core/edits/baselines';
import { patchActivity } from '../../core/edits/change-activities';
import { type Agreed, agreedInForce, agreedOn } from '../../core/schedule/baselines';
import {
  at,
  exampleAssignment,
  exampleProject,
  exampleResource,
  numberedAsInFile,
} from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredSchedule } from '../stored-schedule';
import { withCarriedOver } from './carry-over';

const names = ['Dig', 'Pour', 'Walls', 'Roof'];
/**
 * Looked up by name, since the edits below change Activity IDs and an issue brings other ids. A
 * name that is not there throws.
 */
const idOf = ({ activities }: Schedule, name: string) => activities.find((one) => one.name === name)!.id;
const march = (day: number) => at(`2026-03-${String(day).padStart(2, '0')} 08:00`);

/** Four weeks of work that were agreed on as they stand. */
function agreedProject(): Schedule {
  // The weeks do not overlap: place 0 runs from 2 to 6 March, place 3 from 23 to 27 March. A
  // baseline that lands on the wrong activity therefore shows in its dates, and in its cost as
  // well, which runs from 1000 to 4000.
  const week = (place: number) => ({ name: names[place], start: march(2 + 7 * place), finish: march(6 + 7 * place) });
  const codes = names.map((_, place) => `A${1000 + 10 * place}`);
  const planned = exampleProject(Object.fromEntries(codes.map((code, place) => [code, week(place)])), [], {
    resources: [exampleResource('crew')],
    assignments: codes.map((code, place) =>
      exampleAssignment(code, 'crew', { budgetQty: 40, budgetCost: 1000 * (place + 1) }),
    ),
  });
  // A baseline refers to activities by the ids they have when it is taken, so the numbering has to
  // come first.
  const { schedule, baseline } = createBaseline(numberedAsInFile(planned), 'Contract');
  return { ...assignBaseline(schedule, baseline.id), compareBaselines: { bl2: baseline.id } };
}

/**
 * Null means that nothing was agreed. An undefined cost within the list means that there are dates
 * but no budget.
 */
type Told = readonly (number | null | undefined)[] | null;

/** What the baseline in force and the stored one say of each activity, by its name. */
function agreements({ activities, baselines }: Schedule): [string, Told, Told][] {
  const told = (agreed: Agreed | null): Told => agreed && [agreed.start, agreed.finish, agreed.budget?.cost];
  return activities.map((one) => [one.name, told(agreedInForce(one)), told(agreedOn(baselines![0], one))]);
}

const agreed = names.map((name, place): [string, Told, Told] => {
  // For Walls, at place 2, this gives 16 March, 20 March and 3000, and both sources have to say
  // so.
  const own = [march(2 + 7 * place), march(6 + 7 * place), 1000 * (place + 1)];
  return [name, own, own];
});

/** The same activities in an issue from another database, some of them missing. */
function issue({ activities }: Schedule, without: string[] = []): Schedule {
  const own = activities.filter(({ name }) => !without.includes(name));
  // The number of activities is part of the id, so a full issue and a shortened one share none:
  // Dig is new-A1000-4 in one and new-A1000-2 in the other. Only code and name are left to
  // recognise it by.
  const reissued = own.map(({ code, name }) => [code, { name, id: `new-${code}-${own.length}` }]);
  return exampleProject(Object.fromEntries(reissued), [], { projectId: '2', sourceFormat: 'xer' });
}

test('what was agreed on an activity stays with it, whatever becomes of the project', () => {
  let project = agreedProject();
  expect(agreements(project)).toEqual(agreed);

  // Somebody squeezes in an activity and numbers all of them anew, so that each has the Activity ID of its neighbour.
  const { activities } = exampleProject({ A1005: { name: 'Piling' } });
  project = { ...project, activities: project.activities.toSpliced(1, 0, ...activities) };
  const ids = project.activities.map(({ id }) => id);
  // Piling now has A1010, which was Pour's, and Pour has A1020, which was that of Walls. A lookup
  // by Activity ID would give Piling the dates of Pour instead of nothing.
  project = renumberActivities(project, ids, { prefix: 'A', start: 1000, increment: 10, width: 0 }).schedule;
  expect(agreements(project)).toEqual(agreed.toSpliced(1, 0, ['Piling', null, null]));
  project = deleteActivities(project, [idOf(project, 'Piling')]);

  // A changed code and duration are edits to the plan, not to what was agreed, so Walls must keep
  // its baseline through both.
  project = patchActivity(project, idOf(project, 'Walls'), { code: 'A1000-W', originalDurationHours: 400 });
  const copied = copyActivitySet(project, [idOf(project, 'Pour'), idOf(project, 'Roof')]);
  // The pasted copies come after the four originals. They are new work, so they have no agreement
  // although they share their names with activities that do.
  expect(agreements(pasteActivitySet(project, copied).schedule).slice(4)).toEqual([
    ['Pour', null, null],
    ['Roof', null, null],
  ]);
  const left = deleteActivities(project, [idOf(project, 'Pour'), idOf(project, 'Roof')]);
  // Cut work is the same work, unlike a copy: with what cutActivitySet adds from the project
  // before and after the deletion, Pour and Roof get their agreements back.
  project = pasteActivitySet(left, cutActivitySet(copied, project, left)).schedule;
  project = openStoredSchedule(JSON.parse(JSON.stringify(project)));
  // Pasting puts Pour and Roof behind Dig and Walls, hence the order 0, 2, 1, 3.
  const byPlace = [0, 2, 1, 3].map((place) => agreed[place]);
  expect(agreements(project)).toEqual(byPlace);

  // Walls and Roof are absent from this issue. What was agreed on them has to outlast the update,
  // because the next one, which has all four again, must find it.
  const updated = withCarriedOver(project, issue(project, ['Walls', 'Roof']));
  expect(agreements(updated)).toEqual([agreed[0], agreed[1]]);
  expect(agreements(withCarriedOver(updated, issue(project)))).toEqual(byPlace);

  // Taken anew, it holds at once.
  const later = patchActivity(project, idOf(project, 'Dig'), { finish: march(30) });
  // Refreshing replaces the agreement in both places: the finish of Dig goes from 6 to 30 March,
  // while its cost stays at 1000.
  const [dig, ...others] = agreements(refreshBaseline(later, later.baselines![0].id));
  expect(dig).toEqual(['Dig', [march(2), march(30), 1000], [march(2), march(30), 1000]]);
  expect(others).toEqual(byPlace.slice(1));
});

test('an activity that was deleted here comes back to what was agreed, also where no baseline is stored', () => {
  const project = setBaseline(agreedProject(), null);
  const left = deleteActivities(project, [idOf(project, 'Walls')]);
  // The issue is made from the project before the deletion, so it brings Walls back under a new
  // id.
  const { activities } = withCarriedOver(left, issue(project));
  expect(activities.map(agreedInForce)).toEqual(project.activities.map(agreedInForce));
});

test('projects that were stored with baselines by Activity ID alone find theirs as they are opened', () => {
  const { baselines, ...project } = agreedProject();
  // Without ids and budgets, a baseline can be matched to its activities by nothing but their
  // codes, and opening has to work out the ids from these.
  const stored = baselines!.map(({ ids: _, budgets: _none, ...baseline }) => baseline);
  const { baselineId: _, ...baselineInfo } = project.baselineInfo!;
  const opened = openStoredSchedule(JSON.parse(JSON.stringify({ ...project, baselines: stored, baselineInfo })));
  expect(opened.baselineInfo!.baselineId).toBe(baselines![0].id);
  // The numbers given out are A1000 and A1030, the very ones that Dig and Roof already have
  // between them.
  const { schedule } = renumberActivities(opened, [idOf(opened, 'Roof'), idOf(opened, 'Dig')], {
    ...{ prefix: 'A', start: 1000, increment: 30, width: 0 },
  });
  // Only an id is passed, so this finds something only if opening has added the ids to the
  // baseline. The finish must be that of Roof, 27 March, and not the 6 March of Dig.
  const { finish } = agreedOn(schedule.baselines![0], { id: idOf(schedule, 'Roof') })!;
  expect(finish).toBe(agreed[3][1]![1]);
});

test.each(['xer', 'mspdi'] as const)('what is new in an %s file gets nothing from work that was deleted', (format) => {
  // All numbers are counted anew in each issue.
  const numbered = (...tasks: string[]) =>
    exampleProject(
      Object.fromEntries(tasks.map((name, place) => [`T${place}`, { id: `${place}`, name, mspUid: place }])),
      [],
      { sourceFormat: format },
    );
  const first = numbered('Survey', 'Dig', 'Pour', 'Walls', 'Roof', 'Paint');
  const days = first.activities.map((one, place) => ({ ...one, start: march(2 + place), finish: march(3 + place) }));
  const { schedule, baseline } = createBaseline({ ...first, activities: days }, 'Contract');
  const issues = [
    numbered('Survey', 'Dig', 'Piling', 'Pour', 'Walls', 'Roof', 'Paint'),
    numbered('Survey', 'Dig', 'Blinding', 'Piling', 'Walls', 'Roof', 'Paint'),
  ];
  // Piling takes T2 from Pour in the first issue. In the second Pour is gone, Blinding has T2 and
  // Piling has T3, the last number of Pour. Neither may inherit its 4 March.
  const { activities, baselines } = issues.reduce(
    (project, file) => withCarriedOver(project, file),
    assignBaseline(schedule, baseline.id),
  );
  const agreedStarts = activities.map((one) => [one.baselineStart, agreedOn(baselines![0], one)?.start ?? null]);
  const expected = [march(2), march(3), null, null, march(5), march(6), march(7)];
  expect(agreedStarts).toEqual(expected.map((start) => [start, start]));
});

test('what takes the Activity ID of work that is gone has no baseline', () => {
  const project = agreedProject();
  const { activities, ...file } = issue(project);
  // Survey keeps the code A1020 of Walls but differs in id and name, so the code alone would
  // suggest that it is the same activity.
  const replaced = activities.map((one) => (one.name === 'Walls' ? { ...one, id: 'other', name: 'Survey' } : one));
  // The name serves as the guid, which makes Survey and Walls different records in the source
  // tables despite their equal task_code.
  const guids = (all: Schedule['activities']) => ({
    PROJECT: [{ proj_id: file.projectId }],
    TASK: all.map(({ id, name, code }) => ({ task_id: id, guid: name, task_code: code, task_name: name })),
  });
  const open = { ...project, projectId: '2', sourceXer: guids(project.activities) };
  const updated = withCarriedOver(open, { ...file, activities: replaced, sourceXer: guids(replaced) }, []);
  expect(agreements(updated).map(([name, inForce, stored]) => [name, !!inForce, !!stored])).toEqual([
    ['Dig', true, true],
    ['Pour', true, true],
    ['Survey', false, false],
    ['Roof', true, true],
  ]);
});
