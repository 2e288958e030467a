/*
 * Checks which actions count as work that could be lost when another project is opened, and what
 * becomes of the model then. The tests drive the real store through the commands and ask
 * `lossByLeaving`, which compares the open project with what was last marked as kept. Tests that
 * open stored projects first set up a storage place in memory holding P and Q.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { withRunDays, withScheduleOptions } from '../../core/edits/schedule-settings';
import type { Standing } from '../../core/model/next-issue';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { scheduleOptionsOf } from '../../core/schedule/lookups';
import { projectParts } from '../../interchange/project-file';
import { projectStore } from '../../state/project-store';
import { markAsKept } from '../../state/unsaved-work';
import { commitSchedule } from '../commit-schedule';
import { deleteProjects } from '../database/delete-projects';
import { enterMemoryPlace } from '../database/memory-place.fixture';
import { openProjectsTogether } from '../database/open-together';
import { moveDataDate } from '../move-data-date';
import { runSchedule } from '../run-schedule';
import { applyImportedSchedule } from './import-schedule';
import { openProjectFromBackend } from './open-from-backend';
import { lossByLeaving, replaceProject } from './replace-project';
import { loadSample } from './samples';

vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

/**
 * Kept as a function, so that each `project()` reads the store as it is at that moment.
 */
const project = projectStore.getState;
const isAsked = () => lossByLeaving() !== null;
const rename = (id: string) => project().updateActivity(id, { name: 'Pour' });

// Replacing also marks the new project as kept, so each test begins with nothing to lose.
beforeEach(() => replaceProject(exampleProject({ A: {}, B: {}, C: {} })));

test.each<[string, () => void]>([
  ['a scheduling run', runSchedule],
  [
    'a run that keeps the data date',
    () => {
      // The date handed back is the one the project already has, so the commit brings no new data
      // date.
      const days = { dataDate: project().schedule!.dataDate, forecastStart: null };
      commitSchedule((schedule) => withRunDays(schedule, days), 'Data date');
      runSchedule();
    },
  ],
  [
    'options that are closed as they were',
    () => commitSchedule((schedule) => withScheduleOptions(schedule, scheduleOptionsOf(schedule), ''), 'Options'),
  ],
])('%s is no work that could be lost', (_, action) => {
  action();
  expect(isAsked()).toBe(false);
});

test.each<[string, () => void]>([
  ['another data date', () => moveDataDate(Date.UTC(2027, 0, 4), 'Data Date')],
  ['a rule of the model', () => project().setRules([{ id: 'r' } as never])],
])('%s is work that could be lost', (_, action) => {
  action();
  expect(isAsked()).toBe(true);
});

// The saved state holds the edits to A and B. The six steps lead to A+B, A, no edit, A, A+B and
// A+B+C, so only the first and the fifth match it. The scheduling run counts neither as an edit
// nor as a step of its own to undo.
test('undo and redo lead to and from the state that was saved', () => {
  rename('id-A');
  rename('id-B');
  markAsKept(projectParts(project()));
  runSchedule();
  rename('id-C');
  const { undo, redo } = project();
  const asked = [undo, undo, undo, redo, redo, redo].map((step) => {
    step();
    return isAsked();
  });
  expect(asked).toEqual([false, true, true, true, false, true]);
});

test.each([
  ['a project', () => openProjectFromBackend('P')],
  ['one of several projects', () => openProjectsTogether(['P', 'Q'])],
])('%s that is deleted while it is open is stored nowhere', async (_, open) => {
  enterMemoryPlace({ P: exampleProject({ A: {} }), Q: exampleProject({ B: {} }) });
  await open();
  expect(isAsked()).toBe(false);
  // When both are open, Q is still stored; that P has lost its copy is enough to make the open
  // work unsaved.
  await deleteProjects(['P']);
  expect(isAsked()).toBe(true);
});

test.each<[string, () => unknown]>([
  ['an import', () => applyImportedSchedule(exampleProject({ A: {} }))],
  ['a stored project', () => openProjectFromBackend('P')],
  ['several projects together', () => openProjectsTogether(['P', 'Q'])],
])('%s takes the place of a sample with its model, and leaves a model that the planner has loaded', async (_, open) => {
  enterMemoryPlace({ P: exampleProject({ A: {} }), Q: exampleProject({ B: {} }) });
  // The initial state of the store serves as the measure of a project without a model, whatever
  // earlier tests have left in it.
  const { baseElements, elements, modelShapes, modelFileName, rules, view3d } = projectStore.getInitialState();
  loadSample('rc');
  const [wall] = project().elements;
  // The selection and the section box belong to the sample's model. Setting them first makes the
  // check prove that they go with it.
  project().selectElements(new Set([wall.id]));
  project().setView3d({ box: { on: true } as never });
  await open();
  const nothing = { baseElements, elements, modelShapes, modelFileName, rules, view3d, selectedElements: new Set() };
  expect(project()).toMatchObject(nothing);

  loadSample('rc');
  const standing = { origin: [0, 0, 0], box: { min: [0, 0, 0], max: [1, 1, 1] } } satisfies Standing;
  // `replaceProject` knows a sample's model by `boxes` in its shapes. These shapes have `objects`
  // instead, so the model counts as the planner's own and stays.
  project().setModel('house.ifc', { objects: new Map() }, { ...standing, elements: [wall], places: new Map() });
  await open();
  expect(project().elements).toEqual([wall]);
});
