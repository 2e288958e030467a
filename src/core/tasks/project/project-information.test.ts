/*
 * Checks what saving the project form writes back. A helper opens the form on a project, overlays
 * some edits and applies them against the opened values, so only fields that differ count as
 * edits. Many cases compare by identity, since an edit without effect must return the very same
 * project.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { applyProjectInformation, type ProjectInformationForm, projectInformationOf } from './project-information';

function saved(schedule: Schedule, fields: Partial<ProjectInformationForm> = {}): Schedule {
  const opened = projectInformationOf(schedule);
  return applyProjectInformation(schedule, opened, { ...opened, ...fields });
}

/**
 * The odd hours of 07:30 and 16:00 show below whether a time of day was taken from the task.
 */
const week = { start: at('2026-03-09 07:30'), finish: at('2026-03-13 16:00') };
const project = exampleProject({ A: week });

test('a form that was not touched changes nothing, whatever stands in it', () => {
  const days = { start: at('2026-03-09'), finish: at('2026-03-13') };
  expect(projectInformationOf(project)).toMatchObject({ ...days, scheduleFrom: 'start', priority: '500' });
  expect(saved(project)).toBe(project);
  // Neither value could come out of the form: the priority is above its limit of 1000 and no
  // calendar has this id. They survive because an untouched field is not written.
  const ofP6 = { ...project, strategicPriority: 5000, defaultCalendarId: 'gone' };
  expect(saved(ofP6)).toBe(ofP6);
  // A blank title falls back to the old name, and this project cannot be without a status date, so
  // both edits come to nothing.
  expect(saved(project, { title: '  ', statusDate: null })).toBe(project);
});

test('dates keep their time of day, and the date that the project hangs on is taken as shown', () => {
  const day = at('2026-03-16');
  const planned = { ...project, plannedStart: at('2026-03-09 06:00') };
  // A bare day takes over the 06:00 of the planned start that it replaces.
  expect(saved(planned, { start: day }).plannedStart).toBe(at('2026-03-16 06:00'));
  // The task starts at 07:30, yet the new start is 08:00, so the hour does not come from the
  // tasks.
  expect(saved(project, { start: day }).plannedStart).toBe(at('2026-03-16 08:00'));
  expect(saved(planned, { start: null }).plannedStart).toBeNull();
  // A date with a time of its own is taken as typed, in place of the 06:00 that was there.
  const noon = at('2026-03-16 12:00');
  const typed = saved(planned, { start: noon, statusDate: noon });
  expect([typed.plannedStart, typed.dataDate]).toEqual([noon, noon]);
  expect(projectInformationOf(typed)).toMatchObject({ start: noon, statusDate: noon });
  expect(saved(project, { statusDate: day }).dataDate).toBe(at('2026-03-16 08:00'));
  expect(saved({ ...project, dataDate: null }, { statusDate: day }).dataDate).toBe(at('2026-03-16 08:00'));

  // Once the direction is the finish, only the finish is read from the form: the new start is
  // ignored and 06:00 on 9 March stays. The finish was not edited, but its shown day, 13 March, is
  // now written as the end of that day.
  const fromFinish = saved(planned, { scheduleFrom: 'finish', start: day });
  expect(fromFinish).toEqual({ ...planned, scheduleFrom: 'finish', mustFinishBy: at('2026-03-13 17:00') });
  expect(saved(fromFinish, { finish: day }).mustFinishBy).toBe(at('2026-03-16 17:00'));
});

test('until work has begun, the data date goes along with the start', () => {
  const [first, earlier] = [at('2026-03-09 08:00'), at('2026-03-02 08:00')];
  // Equal dates and no started task are both needed for the data date to follow the start.
  const planned = { ...project, plannedStart: first, dataDate: first };
  expect(saved(planned, { start: earlier })).toMatchObject({ plannedStart: earlier, dataDate: earlier });
  // One task in progress is enough to hold the data date, since progress is told as of that date.
  const begun = exampleProject({ A: { ...week, status: 'in-progress' } }, [], { plannedStart: first, dataDate: first });
  expect(saved(begun, { start: earlier })).toMatchObject({ plannedStart: earlier, dataDate: first });
});

// Rounding comes after the fallback to 500: "0" counts as no entry and gives 500, while "0.3" is
// an entry and rounds to 0. Limits apply last, so 1500 becomes 1000.
test.each([
  ['1500', 1000],
  ['-3', 0],
  ['12.6', 13],
  ['0.3', 0],
  ['0', 500],
  ['high', 500],
  ['', 500],
])('the priority "%s" is %i', (priority, expected) => {
  // Starting from 70 shows that 500 is really written and the old value is not just kept.
  expect(saved({ ...project, strategicPriority: 70 }, { priority }).strategicPriority).toBe(expected);
});

test('a project from Microsoft Project can do without a status date', () => {
  const dated: Schedule = { ...project, sourceFormat: 'mspdi' };
  const without = saved(dated, { statusDate: null });
  // The absence is kept as a flag, and the data date itself stays in the project.
  expect(without).toEqual({ ...dated, noStatusDate: true });
  expect(projectInformationOf(without).statusDate).toBeNull();
  // It is told of the whole day.
  const told = { ...dated, dataDate: at('2026-03-09 17:00'), noStatusDate: false };
  // A bare day becomes 17:00 here, where the other projects above get 08:00.
  expect(saved(without, { statusDate: at('2026-03-09') })).toMatchObject(told);
  expect(saved(told)).toBe(told);
});
