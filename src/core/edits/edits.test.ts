import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project';
import type { Schedule } from '../schedule/schedule';
import { nextFreeCode } from './activity-ids';
import { copyActivitySet, deleteActivities, pasteActivitySet, renumberActivities } from './activity-sets';
import { assignBaseline, createBaseline, deleteBaseline, refreshBaseline } from './baselines';
import { dissolveActivities, linkChain, unlinkActivities } from './links';
import { newActivityDefaults } from './new-activity';
import { editPeriodActuals, storePeriodPerformance } from './periods';
import { progressToDate, removeProgress } from './progress';
import { addStepsFromTemplate, weightedPercent } from './steps';

const codes = ({ activities }: Schedule) => activities.map(({ code }) => code);
const linkTexts = ({ relationships, activities }: Schedule) =>
  relationships.map(({ predecessorId, successorId, type, lagHours }) => {
    const codeOf = (id: string) => activities.find((activity) => activity.id === id)?.code;
    return `${codeOf(predecessorId)} ${type}${lagHours || ''} ${codeOf(successorId)}`;
  });

test('new Activity IDs go on from the ones there are', () => {
  expect(nextFreeCode(['A1010', 'A1020'], 'A1010')).toBe('A1030');
  expect([nextFreeCode([], 'Pour'), nextFreeCode([], ''), nextFreeCode([], 'X-099', 1)]).toEqual([
    'Pour-0010',
    'A0010',
    'X-100',
  ]);
  expect(nextFreeCode([], '20261231000000000001')).toBe('20261231000000000011');
  const code = (schedule: Schedule, selected = schedule.activities[0]) => newActivityDefaults(schedule, selected).code;
  expect([code(exampleProject({})), code(exampleProject({ A1000: {} }))]).toEqual(['A1000', 'A1010']);
  const numbered = exampleProject({ B7: {}, A1200: {}, A900: {} }, [], {
    projectDefaults: { incrementFromSelected: false },
  });
  expect(code(numbered)).toBe('A1210');
});

test('copies come without progress, with new IDs and the links among them', () => {
  const steps = [{ id: 's', name: '', weight: 1, pct: 50 }];
  const done = {
    status: 'complete',
    percentComplete: 100,
    physicalPercent: 50,
    steps,
    suspendDate: 5,
    mspUid: 7,
  } as const;
  const schedule = exampleProject({ A10: { ...done, steps: [...steps] }, A20: {}, A30: {} }, [
    'A10 FS A20',
    'A20 FS A30',
  ]);
  const clipboard = copyActivitySet(schedule, ['id-A10', 'id-A20']);
  const once = pasteActivitySet(schedule, clipboard).schedule;
  const twice = pasteActivitySet(once, clipboard, null).schedule;
  expect(codes(twice)).toEqual(['A10', 'A20', 'A30', 'A40', 'A50', 'A60', 'A70']);
  expect(linkTexts(twice).slice(2)).toEqual(['A40 FS A50', 'A60 FS A70']);
  const copy = once.activities[3];
  expect(copy).toMatchObject({ status: 'not-started', percentComplete: 0, physicalPercent: 0, steps: [{ pct: 0 }] });
  expect(copy).not.toHaveProperty('suspendDate');
  expect(copy).not.toHaveProperty('mspUid');
});

test('a copy belongs to the project in whose band it is pasted', () => {
  const projects = ['p1', 'p2'].map((key) => ({ key, dbId: null, version: null, code: key, name: '', rest: {} }));
  const wbs = projects.map(({ key }) => ({ id: `${key}~__root`, parentId: null, code: key, name: '', seq: 0 }));
  const schedule = exampleProject({ A: { projectId: 'p1', wbsId: 'p1~__root' } }, [], { projects, wbs });
  const { schedule: pasted } = pasteActivitySet(schedule, copyActivitySet(schedule, ['id-A']), 'p2~__root');
  expect(pasted.activities[1].projectId).toBe('p2');
});

test('renumbering leaves out what other activities have', () => {
  const schedule = exampleProject({ X: {}, Y: {}, Z: {}, A1010: {} });
  const options = { prefix: 'A', start: 1000, increment: 10, width: 0 };
  const renumbered = renumberActivities(schedule, ['id-X', 'id-Y', 'id-Z'], options);
  expect([renumbered.changed, codes(renumbered.schedule)]).toEqual([3, ['A1000', 'A1020', 'A1030', 'A1010']]);
  const again = renumberActivities(renumbered.schedule, ['id-X', 'id-Y', 'id-Z'], options);
  expect(again).toEqual({ schedule: renumbered.schedule, changed: 0 });
});

test.each([
  [['A FS B', 'B FS C'], ['A FS16 C'], 1],
  [['A SS B', 'B FF C'], ['A SF16 C'], 1],
  [['A FF B', 'B SS C'], ['A FS C'], 1],
  [['A FS+2 B', 'B FS+3 C', 'A SS C'], ['A SS C'], 0],
  [['B FS C', 'A FS C'], ['A FS C'], 0],
])('dissolving B in %j gives %j', (links, bridged, added) => {
  const result = dissolveActivities(exampleProject({ A: {}, B: { hours: 16 }, C: {} }, links), ['id-B']);
  expect([linkTexts(result.schedule), result.added]).toEqual([bridged, added]);
});

test('a chain of dissolved activities is bridged as a whole', () => {
  const schedule = exampleProject({ A: {}, B: { hours: 8 }, C: { hours: 16 }, D: {} }, ['A FS B', 'B FS C', 'C FS D']);
  const { schedule: dissolved, added } = dissolveActivities(schedule, ['id-B', 'id-C']);
  expect([linkTexts(dissolved), added]).toEqual([['A FS24 D'], 1]);
});

test('linking twice changes nothing the second time', () => {
  const ids = ['id-A', 'id-B', 'id-C'];
  const linked = linkChain(exampleProject({ A: {}, B: {}, C: {} }, ['A SS B']), ids);
  expect([linkTexts(linked.schedule), linked.added]).toEqual([['A SS B', 'B FS C'], 1]);
  expect(linkChain(linked.schedule, ids).schedule).toBe(linked.schedule);
  expect(unlinkActivities(linked.schedule, ['id-A', 'id-B'])).toMatchObject({ removed: 1 });
  expect(deleteActivities(linked.schedule, [])).toBe(linked.schedule);
});

test('progress as planned, up to a date', () => {
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-20 17:00'), hours: 80 };
  const schedule = exampleProject({
    half: week,
    ahead: { ...week, status: 'in-progress', percentComplete: 70, actualStart: week.start },
    done: { ...week, finish: at('2026-03-13 17:00') },
    later: { ...week, start: at('2026-03-16 08:00') },
    effort: { ...week, type: 'loe' },
  });
  const date = at('2026-03-13 17:00');
  const result = progressToDate(schedule, date);
  expect(result).toMatchObject({ started: 2, finished: 1, progressed: 2, schedule: { dataDate: date } });
  expect(result.schedule.activities.map(({ percentComplete }) => percentComplete)).toEqual([50, 70, 100, 0, 0]);
  expect(result.schedule.activities[0].remainingDurationHours).toBe(40);
  expect(progressToDate(result.schedule, date).schedule).toBe(result.schedule);
  const undone = removeProgress(result.schedule, ['id-half', 'id-later']);
  expect([undone.changed, undone.schedule.activities[0]]).toMatchObject([
    1,
    { status: 'not-started', remainingDurationHours: 80 },
  ]);
});

test('steps come from a template and count by their weight', () => {
  const stepTemplates = [{ name: 'Wall', steps: [{ name: 'Formwork', weight: 2 }] }];
  const schedule = exampleProject({ A: {} }, [], { stepTemplates });
  expect(addStepsFromTemplate(schedule, 'Wall', ['id-A']).schedule.activities[0].steps).toMatchObject([
    { name: 'Formwork', pct: 0 },
  ]);
  expect(addStepsFromTemplate(schedule, 'Roof', ['id-A'])).toEqual({ schedule, changed: 0 });
  const step = (weight: number, pct: number) => ({ id: '', name: '', weight, pct });
  expect(weightedPercent([step(2, 100), step(1, 0), step(-5, 100)])).toBe(66.7);
  expect([weightedPercent([step(0, 50), step(0, 0)]), weightedPercent([])]).toEqual([25, 0]);
});

test('a baseline keeps the actual dates and finds its activities by Activity ID', () => {
  const actual = { status: 'complete', actualStart: 1, actualFinish: 2, start: 3, finish: 4 } as const;
  const { schedule, baseline } = createBaseline(
    exampleProject({ A: actual, constructor: { start: 5, finish: 6 } }),
    'Plan',
  );
  const grown = { ...schedule, activities: [...schedule.activities, ...exampleProject({ N: {} }).activities] };
  const assigned = assignBaseline(grown, baseline.id);
  expect([assigned.matched, assigned.missing]).toEqual([2, 1]);
  expect(assigned.schedule.activities.map((a) => [a.baselineStart, a.baselineFinish])).toEqual([
    [1, 2],
    [5, 6],
    [null, null],
  ]);
  expect(refreshBaseline(grown, baseline.id).baselines![0]).toMatchObject({ name: 'Plan', dates: { N: [null, null] } });
  expect(deleteBaseline(grown, baseline.id).baselines).toEqual([]);
  expect(assignBaseline(grown, 'gone').schedule).toBe(grown);
});

test('the performance of a period is stored once for each data date', () => {
  const work = {
    id: 'w',
    activityId: 'id-A',
    resourceId: 'r',
    budgetQty: 8,
    remainingQty: 0,
    budgetCost: 0,
    remainingCost: 0,
  };
  const crew = { id: 'r', code: '', name: '', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;
  const assignments = [{ ...work, actualQty: 8, actualCost: 80 }];
  const schedule = exampleProject({ A: { percentComplete: 40 } }, [], { resources: [crew], assignments });
  const stored = storePeriodPerformance(storePeriodPerformance(schedule));
  expect(stored.periods).toMatchObject([
    { name: '2026-03-09', actuals: { 'id-A': { pct: 40, actualCost: 80, actualUnits: 8 } } },
  ]);
  const edited = editPeriodActuals(stored, stored.periods![0].id, 'id-A', { actualCost: 90 });
  expect(edited.periods![0].actuals['id-A']).toEqual({ pct: 40, actualCost: 90, actualUnits: 8 });
});
