/*
 * Checks the defaults of new curtains, notes and custom bars: the day they start at, the projects
 * in which a note is shown, and that they survive being stored as JSON and read back.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { newCurtain, newCustomBar, newNote, notesOf } from './bar-additions';
import { completeLayout } from './read-layout';
import { classicLayout } from './standard-layouts';

/**
 * An hour in the afternoon, so that the expected dates show the time being cut to the start of the
 * day.
 */
const now = at('2026-07-01 15:00');
const project = (projectId: string) => exampleProject({ A: {} }, [], { projectId });

test.each([
  ['the data date', project('1'), '2026-03-09', '2026-03-16'],
  ['today in a project without one', exampleProject({}, [], { dataDate: null }), '2026-07-01', '2026-07-08'],
  ['today without a project', null, '2026-07-01', '2026-07-08'],
])('curtains and notes begin at %s', (_, schedule, start, finish) => {
  expect(newCurtain(schedule, now)).toMatchObject({ start: at(start), finish: at(finish) });
  expect(newNote(schedule, null, now).date).toBe(at(start));
});

test('a note shows where it was written, and everywhere when no project was open', () => {
  const together = (...ids: string[]) => mergeProjects(ids.map((id) => ({ schedule: project(id) })));
  // The merged pairs 1+2 and 1+3 share project 1, yet each counts as an owner of its own.
  const places = [null, project('1'), project('2'), together('1', '2'), together('1', '3')];
  const notes = places.map((schedule) => newNote(schedule, null, now));
  // Gives the index of every note shown in each place. Note 0 was written without a project and
  // appears everywhere, the others only where they were made.
  const shown = places.map((schedule) => notesOf(schedule, notes).map((note) => notes.indexOf(note)));
  expect(shown).toEqual([[0], [0, 1], [0, 2], [0, 3], [0, 4]]);
});

test('what is added is still there when the layout has been kept and read', () => {
  const texts = [newNote(project('1'), 'id-A', now), newNote(null, null, now)];
  const bars = { ...classicLayout.bars, custom: [newCustomBar()], curtains: [newCurtain(null, now)], texts };
  expect(completeLayout(JSON.parse(JSON.stringify({ bars }))).bars).toEqual(bars);
});
