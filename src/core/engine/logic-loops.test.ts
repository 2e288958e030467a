/*
 * Feeds circular links to the scheduler and checks which activities the resulting error names, in
 * what order and in what words. Plans are written as short link texts, from which one helper
 * derives the activities; another runs the scheduler and hands back the error it throws. The later
 * tests cover a loop across merged projects and one too long for recursion.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { LogicLoopError } from './logic-loops';
import { scheduleProject } from './schedule-project';

function failureOf(schedule: Schedule): LogicLoopError {
  try {
    scheduleProject(schedule);
  } catch (error) {
    if (error instanceof LogicLoopError) return error;
    // Any other failure surfaces as itself, so that a broken plan cannot pass for a loop.
    throw error;
  }
  throw new Error('There is no loop.');
}

/** A project of the activities that some links name, in the order of their IDs. */
function projectOf(links: string[]): Schedule {
  // The pattern cuts out the link type between two codes. Sorting decides where a loop is told
  // from: the search starts at the activity that stands first in the schedule, not at the first
  // link.
  const codes = [...new Set(links.flatMap((link) => link.split(/ \S+ /)))].sort();
  return exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), links);
}

/**
 * For M this gives M FS Z11, Z11 FS Z12 and so on to Z21 FS Z22: twelve activities that cannot be
 * ordered either, yet sit on no loop.
 */
const twelveAfter = (code: string) =>
  Array.from({ length: 12 }, (_, i) => `${i === 0 ? code : `Z${i + 10}`} FS Z${i + 11}`);

test.each([
  ['what only follows a loop', ['M FS N', 'N FS M', ...twelveAfter('M')], ['M N'], 'between: M, N'],
  [
    'an order unlike that of the list',
    ['A FS C', 'C SS B', 'B FF A', 'A FS D', 'X FS A'],
    ['A C B'],
    'between: A, C, B',
  ],
  [
    'a way round beside a shorter one',
    ['A FS B', 'B FS C', 'C FS D', 'D FS A', 'B FS D'],
    ['A B D'],
    'between: A, B, D',
  ],
  [
    'a loop behind another, and one apart',
    ['A FS B', 'B FS A', 'B FS C', 'C FS D', 'D FS C', 'E FS F', 'F FS E'],
    ['A B', 'C D', 'E F'],
    'between: A, B (and 2 more loops)',
  ],
  ['a link to itself', ['A FS B', 'B FS B', 'B FS C'], ['B'], 'B is its own predecessor'],
])('only those on a loop are named, in the order of its links: %s', (_, links, loops, text) => {
  const error = failureOf(projectOf(links));
  expect(error.loops.map((loop) => loop.map(({ code }) => code).join(' '))).toEqual(loops);
  expect(error.message).toMatch(/^Logic loop/);
  expect(error.message.endsWith(text)).toBe(true);
});

test('a loop through several open projects tells namesakes apart', () => {
  const member = { schedule: exampleProject({ A: {}, B: {} }, ['A FS B']) };
  const merged = mergeProjects([member, member]);
  const across = (from: string, to: string) => ({
    ...merged.relationships[0],
    id: `${from} ${to}`,
    predecessorId: from,
    successorId: to,
  });
  const relationships = [...merged.relationships, across('p1~id-B', 'p2~id-A'), across('p2~id-B', 'p1~id-A')];
  const linked = { ...merged, relationships };
  expect(failureOf(linked).loops.map((loop) => loop.map(({ id }) => id))).toEqual([
    ['p1~id-A', 'p1~id-B', 'p2~id-A', 'p2~id-B'],
  ]);
  // The option drops both links between the projects, which leaves A before B in each and nothing
  // circular.
  expect(() => scheduleProject({ ...linked, scheduleOptions: { ignoreExternal: true } })).not.toThrow();
});

test('a loop of fifty thousand activities is walked through', () => {
  const codes = Array.from({ length: 50_000 }, (_, i) => `N${i}`);
  // The remainder closes the ring: N49999 leads back to N0.
  const ring = codes.map((code, i) => `${code} FS ${codes[(i + 1) % codes.length]}`);
  const { loops, message } = failureOf(exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), ring));
  expect(loops[0]).toHaveLength(codes.length);
  expect(message).toBe(`Logic loop between: ${codes.slice(0, 12).join(', ')} …`);
});
