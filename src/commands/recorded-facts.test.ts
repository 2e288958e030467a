import { afterEach, expect, test } from 'vitest';
import { type Fact, recorded } from '../core/edits/progress';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { findActivity } from '../core/schedule/lookups';
import type { TaskEditKey } from '../core/tasks/cells/shown-texts';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { resizeBar } from './activities/drag-bars';
import { runSchedule } from './run-schedule';
import { editTaskCell, editTaskDate } from './tasks/edit-cell';
import { updateProjectTo } from './tasks/project/update-project';
import { updateProgress } from './update-progress';

/*
 * On Monday 2 March 2026 a mason begins a wall of ten days, at 50 an hour. Plaster of five days follows it. In each layout a
 * planner tells the same of the wall, as one does there.
 */

const state = projectStore.getState;
const wall = () => findActivity(state().schedule!.activities, 'id-Wall')!;

function open(layout: 'p6' | '4d' | 'msp'): void {
  configStore.setState({ config: { ...configStore.getState().config, mode: layout } });
  projectStore.setState({ inProjectLayout: layout === 'msp' });
  const work = { budgetQty: 80, remainingQty: 80, budgetCost: 4000, remainingCost: 4000 };
  const project = exampleProject({ Wall: { hours: 80 }, Plaster: {} }, ['Wall FS Plaster'], {
    dataDate: at('2026-03-02 08:00'),
    resources: [exampleResource('mason', { pricePerUnit: 50 })],
    assignments: [exampleAssignment('Wall', 'mason', work)],
  });
  state().setSchedule(project);
  runSchedule();
}

/** Tells a fact in the fields of the details, as in the 4D layout. */
function tell(fact: Fact): void {
  const patch = recorded(state().schedule!, wall(), fact);
  expect(patch).toBeTypeOf('object');
  if (typeof patch === 'object') state().updateActivity('id-Wall', patch);
}

/** The dates of the wall, its duration with what is left, the hours and the money of the mason, and the end of the project. */
function outcome(): string {
  runSchedule();
  const { activities, assignments } = state().schedule!;
  const day = (time: number | null) => (time === null ? '?' : new Date(time).toISOString().slice(5, 10));
  const { start, finish, originalDurationHours: hours, remainingDurationHours: left, percentComplete } = wall();
  const [{ actualQty, remainingQty, actualCost, remainingCost }] = assignments;
  const work = `${actualQty}+${remainingQty} h, ${actualCost}+${remainingCost}`;
  return `${day(start)} to ${day(finish)}, ${left} of ${hours} h left, ${percentComplete}%: ${work}; ${day(activities[1].finish)}`;
}

afterEach(() => open('p6'));

/** A fact, and how it is told in the P6 table and in the cells of the Project layout. */
interface Told {
  fact: Fact;
  p6: () => void;
  msp: () => void;
}

const typed = (fact: Fact, column: string, value: number, key: TaskEditKey, text: string): Told => ({
  fact,
  p6: () => expect(editCell('id-Wall', column, value)).toBe(true),
  msp: () => expect(editTaskCell('id-Wall', key, text)).toBeNull(),
});

const [wednesday, friday, tuesday] = [at('2026-03-04 08:00'), at('2026-03-20 17:00'), at('2026-03-17 17:00')];
const begun = typed({ begunAt: wednesday }, 'actualStart', wednesday, 'actualStart', '4/3/26');
const half = typed({ percent: 50 }, 'pct', 50, 'pct', '50');
const done = typed({ percent: 100 }, 'pct', 100, 'pct', '100');
const doneLate = typed({ doneAt: friday }, 'actualFinish', friday, 'actualFinish', '20/3/26');
const eightDays = typed({ hoursLeft: 64 }, 'rd', 8, 'remDuration', '8d');
const longer: Told = {
  fact: { endsAt: tuesday },
  p6: () => resizeBar('id-Wall', 4),
  msp: () => expect(editTaskDate('id-Wall', 'finish', at('2026-03-17'))).toBeNull(),
};

// In the Project layout, the duration is what was done and what is left; in the others, it is what was planned.
test.each<[what: string, facts: Told[], result: string, inProject?: string]>([
  ['it began on Wednesday', [begun], '03-04 to 03-17, 80 of 80 h left, 0%: 0+80 h, 0+4000; 03-24'],
  ['half of it is done', [half], '03-02 to 03-06, 40 of 80 h left, 50%: 40+40 h, 2000+2000; 03-13'],
  ['all of it is done', [done], '03-02 to 03-13, 0 of 80 h left, 100%: 80+0 h, 4000+0; 03-20'],
  [
    'it was done on 20 March',
    [doneLate],
    '03-02 to 03-20, 0 of 80 h left, 100%: 80+0 h, 4000+0; 03-27',
    '03-02 to 03-20, 0 of 120 h left, 100%: 120+0 h, 6000+0; 03-27',
  ],
  [
    'it is half done, with eight days left',
    [half, eightDays],
    '03-02 to 03-11, 64 of 80 h left, 20%: 40+40 h, 2000+2000; 03-18',
    '03-02 to 03-11, 64 of 104 h left, 38.46%: 40+64 h, 2000+3200; 03-18',
  ],
  ['what is left ends on 17 March', [longer], '03-02 to 03-17, 96 of 96 h left, 0%: 0+96 h, 0+4800; 03-24'],
])('the same comes of a fact in each layout: %s', (_, facts, result, inProject = result) => {
  for (const layout of ['p6', '4d', 'msp'] as const) {
    open(layout);
    for (const { fact, ...ways } of facts) {
      if (layout === '4d') tell(fact);
      else ways[layout]();
      runSchedule();
    }
    expect([layout, outcome()]).toEqual([layout, layout === 'msp' ? inProject : result]);
  }
});

test('the same comes of a week that went as planned', () => {
  const week = at('2026-03-09 08:00');
  const results = (['p6', '4d', 'msp'] as const).map((layout) => {
    open(layout);
    if (layout === 'msp') updateProjectTo(at('2026-03-06'), 'project');
    else updateProgress(week, undefined, () => {});
    return outcome();
  });
  expect(new Set(results)).toEqual(new Set(['03-02 to 03-13, 40 of 80 h left, 50%: 40+40 h, 2000+2000; 03-20']));
});
