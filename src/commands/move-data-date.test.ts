import { expect, test } from 'vitest';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import { projectStore } from '../state/project-store';
import { clearStatusDate, moveDataDate } from './move-data-date';

test.each([
  ['keeps its hour', at('2025-06-01 08:00'), at('2025-06-15 08:00')],
  ['begins its day where there was none', null, at('2025-06-15 08:00')],
])('a moved data date %s, and the playback date stays', (_, dataDate, expected) => {
  projectStore.getState().setSchedule(exampleProject({ A: {} }, [], { dataDate }));
  const { time } = projectStore.getState();
  moveDataDate(at('2025-06-15'), 'Status Date');
  expect(projectStore.getState()).toMatchObject({ schedule: { dataDate: expected }, time, scheduleDirty: true });
});

test('an emptied status date holds nothing back, where a project can do without', () => {
  const clearedIn = (sourceFormat: 'mspdi' | 'xer') => {
    projectStore.getState().setSchedule(exampleProject({ A: {} }, [], { sourceFormat }));
    clearStatusDate();
    return projectStore.getState().schedule!.noStatusDate;
  };
  expect([clearedIn('mspdi'), clearedIn('xer')]).toEqual([true, undefined]);
});
