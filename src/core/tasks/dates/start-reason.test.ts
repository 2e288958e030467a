/*
 * Checks which single reason is given for a task's start when several could apply, with driving
 * links set by hand and in a project that was never scheduled.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { startReason } from './start-reason';

const date = at('2026-03-16');

test.each([
  [
    { taskMode: 'manual', constraint: { type: 'start-on', date } },
    'It is manually scheduled: its dates stay as entered.',
  ],
  [{ constraint: { type: 'start-on-or-after', date } }, 'It has a constraint on 16-Mar-26.'],
  [{ constraint: { type: 'as-late-as-possible', date: null } }, 'Predecessors driving it: Digging, Shoring.'],
  [{ id: 'other', status: 'in-progress', actualStart: date }, 'Actual start 16-Mar-26.'],
  [{ id: 'other' }, 'It starts at the project start or status date.'],
] as const)('the first reason that applies is told: %o', (special, reason) => {
  // D drives E but has no name, so the sentence must leave it out; B has a name but does not
  // drive. No links lead to the id "other", which lets the later reasons through.
  const project = exampleProject(
    { A: { name: 'Digging' }, B: { name: 'Permit' }, C: { name: 'Shoring' }, D: { name: '' }, E: {} },
    ['A FS E', 'B FS E', 'C SS E', 'D FS E'],
  );
  for (const link of project.relationships) link.driving = !link.id.startsWith('B');
  expect(startReason(project, { ...project.activities[4], ...special })).toBe(reason);
});

test('what drives a task is known before the project is ever scheduled', () => {
  // A takes the default 40 hours and ends after B with its 8, so A alone drives.
  const imported = exampleProject({ A: { name: 'Digging' }, B: { name: 'Permit', hours: 8 }, C: {} }, [
    'A FS C',
    'B FS C',
  ]);
  expect(startReason(imported, imported.activities[2])).toBe('Predecessors driving it: Digging.');
});
