/*
 * Tests which dates work gets when it is recorded after the status date or data date has moved:
 * those shown at that moment, or those of the plan before the move. The helpers hide how the
 * layouts differ, so one story can run in each: open loads the four tasks, setDate moves the date,
 * and update, typeDone and markOnTrack record work. They act on the shared stores, and datesOf
 * reads the result back, so the order of the calls is what each test is about.
 */
import { afterEach, expect, test } from 'vitest';
import { hourMs } from '../basics/time';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { findActivity } from '../core/schedule/lookups';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { moveDataDate, moveStatusDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { updateProjectTo } from './tasks/project/update-project';
import { recordProgressToDataDate, updateProgress } from './update-progress';

/*
 * Four tasks of a week each, planned from Monday 2 March 2026: Setup, and beside it Dig, Slab and Walls in a row. In the first
 * week, only Setup gets done.
 */

const state = projectStore.getState;
/**
 * Gives status, start and finish in one text, such as "complete 03-02 to 03-06". The days are cut
 * from the UTC form of the time, and a missing date shows as "-".
 */
const datesOf = (code: string) => {
  const day = (time: number | null) => (time === null ? '-' : new Date(time).toISOString().slice(5, 10));
  const { status, start, finish } = findActivity(state().schedule!.activities, `id-${code}`)!;
  return `${status} ${day(start)} to ${day(finish)}`;
};

/**
 * The Project layout begins without a status date. The two P6 entries differ only in autoSchedule,
 * which decides whether runByItself reschedules after an edit.
 */
const layouts = {
  Project: { mode: 'msp', project: { noStatusDate: true } },
  P6: { mode: 'p6', project: {} },
  'P6, scheduled automatically': { mode: 'p6', project: { scheduleOptions: { autoSchedule: true } } },
} as const;
type Layout = keyof typeof layouts;

function open(layout: Layout): void {
  const { mode, project } = layouts[layout];
  configStore.setState({ config: { ...configStore.getState().config, mode } });
  projectStore.setState({ inProjectLayout: mode === 'msp' });
  const links = ['Dig FS Slab', 'Slab FS Walls'];
  const dataDate = at('2026-03-02 08:00');
  state().setSchedule(exampleProject({ Setup: {}, Dig: {}, Slab: {}, Walls: {} }, links, { dataDate, ...project }));
  runSchedule();
}

// The tests share the stores, so the layout that one of them chose must not reach the next.
afterEach(() => open('P6'));

const inProject = () => state().inProjectLayout;
/** Planners of the Project layout give the last day of a week, those of P6 the first one of the next. */
const endOf = (week: 1 | 2) => at(`2026-03-${(inProject() ? ['06', '13'] : ['09', '16'])[week - 1]}`);
/**
 * Plain P6 keeps its old dates until somebody runs the schedule. That is why the test over all
 * layouts calls runSchedule itself before it looks at dates.
 */
const runByItself = () => {
  if (inProject() || state().schedule!.scheduleOptions?.autoSchedule) runSchedule();
};

function setDate(week: 1 | 2): void {
  if (inProject()) moveStatusDate(endOf(week));
  else moveDataDate(endOf(week), 'Data Date');
  runByItself();
}

function update(week: 1 | 2, ids?: string[]): void {
  // Friday at 17:00 and the next Monday at 8:00 are the same point in working time, so both
  // layouts report the same week as over.
  const hour = (inProject() ? 17 : 8) * hourMs;
  state().setActivitySelection(new Set(ids));
  if (inProject()) updateProjectTo(endOf(week) + hour, ids ? 'selected' : 'project');
  else updateProgress(endOf(week) + hour, ids, () => {});
  runByItself();
}

/**
 * The two edit functions tell success differently: null from editTaskCell, true from editCell.
 */
function typeDone(code: string): void {
  if (inProject()) expect(editTaskCell(`id-${code}`, 'pct', '100')).toBeNull();
  else expect(editCell(`id-${code}`, 'pct', 100)).toBe(true);
  runByItself();
}

/**
 * Without codes it passes undefined, which stands for the whole project; an empty list would not
 * say that.
 */
function markOnTrack(...codes: string[]): void {
  recordProgressToDataDate(codes.length > 0 ? codes.map((code) => `id-${code}`) : undefined, 'As planned');
  runByItself();
}

/**
 * Each first step leaves Setup as the only finished task of week 1. Each next step then records
 * Dig, which has slipped into week 2.
 */
const ways: [first: string, next: string, record: () => void, recordNext: () => void][] = [
  ['an update of Setup', 'an update of all', () => update(1, ['id-Setup']), () => update(2)],
  ['an update of Setup', 'the date and all on track', () => update(1, ['id-Setup']), () => trackAt(2)],
  ['Setup done and the date', 'an update of all', () => doneAt(1, 'Setup'), () => update(2)],
  ['Setup done and the date', 'the date and all on track', () => doneAt(1, 'Setup'), () => trackAt(2)],
  ['Setup done and the date', 'Dig done', () => doneAt(1, 'Setup'), () => typeDone('Dig')],
  ['the date and Setup on track', 'an update of all', () => trackAt(1, 'Setup'), () => update(2)],
];

function doneAt(week: 1 | 2, code: string): void {
  typeDone(code);
  setDate(week);
}

function trackAt(week: 1 | 2, ...codes: string[]): void {
  setDate(week);
  markOnTrack(...codes);
}

test.each(ways)('after %s, what is late is done when it was shown: %s', (_first, _next, record, recordNext) => {
  for (const layout of Object.keys(layouts) as Layout[]) {
    open(layout);
    record();
    runSchedule();
    const shown = ['Setup', 'Dig', 'Slab', 'Walls'].map(datesOf);
    const [slab, walls] = ['not-started 03-16 to 03-20', 'not-started 03-23 to 03-27'];
    // Dig missed its week, so the run moves it from 2 March to 9 March, and Slab and Walls follow
    // by a week each. The layout stands in the array so that a failure names it.
    expect([layout, ...shown]).toEqual([layout, 'complete 03-02 to 03-06', 'not-started 03-09 to 03-13', slab, walls]);
    recordNext();
    runSchedule();
    // Dig is done in the week in which it was last shown, not in the week first planned, so the
    // tasks after it keep their dates.
    expect([layout, ...['Dig', 'Slab', 'Walls'].map(datesOf)]).toEqual([
      layout,
      'complete 03-09 to 03-13',
      slab,
      walls,
    ]);
  }
});

test('whoever sets the date before he records does so by the plan before, until the date moves on', () => {
  open('Project');
  trackAt(1, 'Setup');
  // Setting the date has already pushed Dig to 9 March. As the date has not moved since, Dig still
  // gets its earlier plan, 2 to 6 March, and Slab moves up to 9 March.
  markOnTrack('Dig');
  expect(['Setup', 'Dig', 'Slab'].map(datesOf)).toEqual([
    'complete 03-02 to 03-06',
    'complete 03-02 to 03-06',
    'not-started 03-09 to 03-13',
  ]);
  // Month after month, also where the date was mistyped at first.
  moveStatusDate(at('2026-07-13'));
  runByItself();
  trackAt(2);
  expect(['Slab', 'Walls'].map(datesOf)).toEqual(['complete 03-09 to 03-13', 'not-started 03-16 to 03-20']);
});

const setDay = (day: string) => {
  moveStatusDate(at(day));
  runByItself();
};
const typePercent = (code: string, percent: number) => {
  expect(editTaskCell(`id-${code}`, 'pct', String(percent))).toBeNull();
  runByItself();
};

test.each<[what: string, date: () => void, record: () => void]>([
  ['marked on track', () => setDate(2), () => markOnTrack()],
  ['updated', () => setDate(2), () => update(2)],
  [
    'marked on track, after a date that was mistyped',
    () => {
      setDay('2026-07-13');
      setDate(2);
    },
    () => markOnTrack(),
  ],
])('also where some work was told before the date was set, all else goes as it was to: %s', (_what, date, record) => {
  open('Project');
  typeDone('Setup');
  typePercent('Dig', 20);
  date();
  // Dig has 20 percent of its 40 hours done, so four days are left. After 13 March they fall on 16
  // to 19 March, and Slab can start on the 20th.
  expect(datesOf('Slab')).toBe('not-started 03-20 to 03-26');
  record();
  expect(['Dig', 'Slab', 'Walls'].map(datesOf)).toEqual([
    'complete 03-02 to 03-06',
    'complete 03-09 to 03-13',
    'not-started 03-16 to 03-20',
  ]);
});

test.each<[what: string, record: () => void, dig: string]>([
  [
    'is partly done, no further than up to the date',
    () => {
      // Half of Setup is 20 hours, less than the 24 that fit between 2 March and the evening of
      // the 4th. Dig has not begun, so it moves to 5 March and ends on the 11th, across a weekend.
      typePercent('Setup', 25);
      setDay('2026-03-04');
      typePercent('Setup', 50);
    },
    '03-05 to 03-11',
  ],
  [
    'is a little ahead of the date to which all was on track',
    () => {
      trackAt(1, 'Setup', 'Dig');
      // Slab is planned from 9 March, so at the date of 6 March its 60 percent are work done
      // early.
      typePercent('Slab', 60);
    },
    '03-02 to 03-06',
  ],
])('work that %s leaves the next weeks their plan', (_what, record, dig) => {
  open('Project');
  record();
  const planned = datesOf('Slab');
  setDay('2026-04-03');
  markOnTrack();
  // Only the status word may change: Slab must keep the days that it showed before the date jumped
  // to April.
  expect([datesOf('Dig'), datesOf('Slab')]).toEqual([`complete ${dig}`, planned.replace(/^\S+/, 'complete')]);
});

test('an actual finish that is told late counts no days that were left out before, however it is corrected', () => {
  open('Project');
  const work = exampleAssignment('Setup', 'crew', { budgetQty: 40, remainingQty: 40 });
  state().setSchedule({ ...state().schedule!, resources: [exampleResource('crew')], assignments: [work] });
  expect(editTaskCell('id-Setup', 'duration', '10d')).toBeNull();
  setDay('2026-03-06');
  typePercent('Setup', 30);
  setDay('2026-03-20');
  let reported = state().schedule!;
  // Starts from the same reported schedule each time, so the calls do not build on each other.
  // Several finishes in one call are corrections, typed one after the other.
  const hoursTaken = (...finishes: string[]) => {
    state().setSchedule(reported);
    for (const finish of finishes) expect(editTaskCell('id-Setup', 'actualFinish', finish)).toBeNull();
    return findActivity(state().schedule!.activities, 'id-Setup')!.originalDurationHours;
  };
  // By 6 March, 30 percent of ten days are done: three of the five working days, so two were left
  // out. From 2 to 17 March there are twelve working days; less those two, ten remain, or 80
  // hours. A day earlier gives 72, a day later 88.
  expect([hoursTaken('17/3/26'), hoursTaken('16/3/26'), hoursTaken('18/3/26')]).toEqual([80, 72, 88]);
  expect([hoursTaken('17/3/26', '16/3/26'), hoursTaken('24/3/26', '17/3/26')]).toEqual([72, 80]);
  state().setSchedule(reported);
  setDay('2026-03-27');
  reported = state().schedule!;
  // The same count holds after the date has moved on again: nine working days up to 12 March less
  // two make seven, or 56 hours.
  expect(hoursTaken('12/3/26')).toBe(56);
});

test('work that has come as far as the next date closes the week, and so does a milestone that begins it', () => {
  open('Project');
  trackAt(1, 'Dig');
  typeDone('Slab');
  setDay('2026-03-13');
  typeDone('Setup');
  // Slab was recorded up to 13 March, the date set next. So that week counts as told, and Setup
  // gets the days shown now instead of 9 to 13 March.
  expect(datesOf('Setup')).toBe('complete 03-16 to 03-20');

  open('P6, scheduled automatically');
  const start = { ...exampleProject({ Notice: { type: 'milestone', hours: 0 } }).activities[0] };
  state().addActivity(start);
  // A milestone has no hours, yet its record is enough to close the week: Dig, typed after the
  // date has moved, stays on 9 to 13 March.
  typeDone('Notice');
  setDate(1);
  typeDone('Dig');
  expect(datesOf('Dig')).toBe('complete 03-09 to 03-13');
});

test('tasks that are recorded together are done one after the other, as planned', () => {
  open('Project');
  setDate(1);
  // typeDone would run the schedule after each task. Here both are typed before one run, and Slab
  // must still follow Dig instead of sharing its week.
  for (const code of ['Dig', 'Slab']) expect(editTaskCell(`id-${code}`, 'pct', '100')).toBeNull();
  runByItself();
  expect(['Dig', 'Slab', 'Walls'].map(datesOf)).toEqual([
    'complete 03-02 to 03-06',
    'complete 03-09 to 03-13',
    'not-started 03-16 to 03-20',
  ]);
});

test('after a week that was closed, whoever marks all on track has his plan again', () => {
  open('Project');
  trackAt(1);
  typeDone('Slab');
  trackAt(2);
  typePercent('Walls', 20);
  setDay('2026-03-20');
  markOnTrack();
  // Walls was only 20 percent done when the date moved, but its planned week had not been closed,
  // so it ends on 20 March as planned.
  expect(datesOf('Walls')).toBe('complete 03-16 to 03-20');
});

test('a look at the 4D layout, with a run there, leaves the plan before to a project of the Project layout', () => {
  open('Project');
  setDate(2);
  projectStore.setState({ inProjectLayout: false });
  // This run happens outside the Project layout with the date already at 13 March. It must not
  // overwrite the earlier plan, from which Dig later gets 2 to 6 March.
  runSchedule();
  projectStore.setState({ inProjectLayout: true });
  typeDone('Dig');
  expect(datesOf('Dig')).toBe('complete 03-02 to 03-06');
});
