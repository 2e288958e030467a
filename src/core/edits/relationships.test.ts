/*
 * Checks how links are added in a chain, removed, and bridged when the activities between them are
 * dissolved. Links are written as short texts, such as 'A FS+16 C' for a lag of 16 hours, with an
 * e after the hours for elapsed time. The counts are checked beside the links, as callers get
 * both.
 */
import { expect, test } from 'vitest';
import { scheduleProject } from '../engine/schedule-project';
import { exampleProject, linkTexts } from '../schedule/example-project.fixture';
import { deleteActivities } from './activity-sets';
import { dissolveActivities, linkChain, unlinkActivities } from './relationships';

test.each([
  [['A FS B', 'B FS C'], ['A FS+16 C'], 1],
  [['A SS B', 'B FF C'], ['A SF+16 C'], 1],
  [['A FF B', 'B SS C'], ['A FS C'], 1],
  [['A FS+2 B', 'B FS+3 C', 'A SS C'], ['A SS C'], 0],
  [['B FS C', 'A FS C'], ['A FS C'], 0],
  [['A FS+48e B', 'B SS C'], ['A FS+48e C'], 1],
  [['A FF B', 'B SS-24e C'], ['A FS-24e C'], 1],
  [['A FF+48e B', 'B SS-48e C'], ['A FS C'], 1],
  // Two elapsed days and a working day, or the two days of B.
  [['A FF+48e B', 'B SS+8 C'], ['A FS+24 C'], 1],
  [['A FS+48e B', 'B FS C'], ['A FS+32 C'], 1],
])('dissolving B in %j gives %j', (links, bridged, added) => {
  // The 16 hours of B count only when the path enters at its start and leaves at its finish. In
  // the last case two elapsed days and the two working days of B make four days, or 32 working
  // hours.
  const result = dissolveActivities(exampleProject({ A: {}, B: { hours: 16 }, C: {} }, links), ['id-B']);
  expect([linkTexts(result.schedule), result.added]).toEqual([bridged, added]);
});

test('a chain of dissolved activities is bridged as a whole', () => {
  const schedule = exampleProject({ A: {}, B: { hours: 8 }, C: { hours: 16 }, D: {} }, ['A FS B', 'B FS C', 'C FS D']);
  // B gives a bridge from A to C of 8 hours, which is bridged again when C goes: 8 + 16 = 24. Only
  // the last bridge survives, so one is counted.
  const { schedule: dissolved, added } = dissolveActivities(schedule, ['id-B', 'id-C']);
  expect([linkTexts(dissolved), added]).toEqual([['A FS+24 D'], 1]);
});

test('a bridge over elapsed time is elapsed, and says nothing of a run yet', () => {
  const schedule = exampleProject({ A: {}, Curing: { hours: 72, elapsed: true }, M: { hours: 0 }, B: {} }, [
    'A FS Curing',
    'Curing FS M',
    'M FS+24e B',
  ]);
  // M has no hours and must not spoil the elapsed kind: 72 + 24 gives 96 elapsed hours. The
  // project is scheduled first so that its links have been through a run.
  const { schedule: dissolved } = dissolveActivities(scheduleProject(schedule).schedule, ['id-M', 'id-Curing']);
  expect(linkTexts(dissolved)).toEqual(['A FS+96e B']);
  expect(dissolved.relationships[0]).not.toHaveProperty('driving');
});

test('linking twice, or to an activity that has gone, changes nothing', () => {
  const ids = ['id-A', 'id-B', 'id-C'];
  const linked = linkChain(exampleProject({ A: {}, B: {}, C: {} }, ['A SS B']), ids);
  expect([linkTexts(linked.schedule), linked.added]).toEqual([['A SS B', 'B FS C'], 1]);
  expect(linkChain(linked.schedule, ids).schedule).toBe(linked.schedule);
  // Both pairs touch the missing activity, and A is not joined to C across the gap.
  expect(linkChain(linked.schedule, ['id-A', 'id-gone', 'id-C']).schedule).toBe(linked.schedule);
  expect(linkTexts(linkChain(linked.schedule, ['id-A', 'id-C'], 'FF', -1).schedule).at(-1)).toBe('A FF-8 C');
  expect(unlinkActivities(linked.schedule, ['id-A', 'id-B'])).toMatchObject({ removed: 1 });
  expect(deleteActivities(linked.schedule, [])).toBe(linked.schedule);
});
