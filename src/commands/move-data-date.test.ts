/*
 * Moves and clears data and status dates in the real store and looks at the schedule that results,
 * also after undo and redo. The cases cover the hour that a moved date gets, projects that must
 * keep a status date, and several projects merged into one. Each case sets its own schedule first,
 * so nothing carries over from the one before.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../core/merged-projects/merge';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { clearStatusDate, moveDataDate, moveStatusDate } from './move-data-date';

test.each([
  ['keeps its hour', at('2025-06-01 08:00'), at('2025-06-15 08:00')],
  ['begins its day where there was none', null, at('2025-06-15 08:00')],
])('a moved data date %s, and the playback date stays', (_, dataDate, expected) => {
  projectStore.getState().setSchedule(exampleProject({ A: {} }, [], { dataDate }));
  const { time } = projectStore.getState();
  // The date is given without an hour. The expected 08:00 is kept from the old data date in the
  // first case, and is the begin of the day in the second.
  moveDataDate(at('2025-06-15'), 'Status Date');
  expect(projectStore.getState()).toMatchObject({ schedule: { dataDate: expected }, time, scheduleDirty: true });
});

test('an emptied status date holds nothing back, where a project can do without', () => {
  // An mspdi project gets the flag. An xer project is left without it, so clearing does nothing
  // there.
  const clearedIn = (sourceFormat: 'mspdi' | 'xer') => {
    projectStore.getState().setSchedule(exampleProject({ A: {} }, [], { sourceFormat }));
    clearStatusDate();
    return projectStore.getState().schedule!.noStatusDate;
  };
  expect([clearedIn('mspdi'), clearedIn('xer')]).toEqual([true, undefined]);
});

const nextWeek = at('2026-03-16');

test.each<[string, Partial<Schedule>, () => void]>([
  ['a data date', {}, () => moveDataDate(nextWeek, 'Data Date')],
  ['a first status date', { sourceFormat: 'mspdi', noStatusDate: true }, () => moveStatusDate(nextWeek)],
  ['an emptied status date', { sourceFormat: 'mspdi' }, clearStatusDate],
])('%s is undone before what was typed, in one project and in several', (_, rest, change) => {
  // The code comes after the rest, so that the two projects differ in it when they are merged.
  const [one, other] = ['ONE', 'TWO'].map((projectCode) => exampleProject({ A: {} }, [], { ...rest, projectCode }));
  for (const project of [one, mergeProjects([{ schedule: one }, { schedule: other }])]) {
    const { setSchedule, updateActivity, undo, redo } = projectStore.getState();
    // A function, because the store holds another schedule after each change, undo and redo.
    const schedule = () => projectStore.getState().schedule!;
    setSchedule(project);
    updateActivity(project.activities[0].id, { name: 'Pour' });
    const typed = schedule();
    change();
    const changed = schedule();
    // Without this, a change that did nothing would pass the undo and redo below.
    expect(changed).not.toEqual(typed);
    // The same change a second time must not need an undo of its own: one undo leads back to what
    // was typed, with the name Pour still there.
    change();
    undo();
    expect(schedule()).toEqual(typed);
    redo();
    expect(schedule()).toEqual(changed);
  }
});
