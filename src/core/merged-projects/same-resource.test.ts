/*
 * Checks which resource records of two projects opened together count as one person, and which
 * record of that person a task is offered. Small projects go through the real merge, so the
 * expected ids are those it deals out. Results are then read back through the lookups on the
 * merged schedule.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { mergeProjects } from './merge';
import { distinctResources, offeredResources, projectsOfRecord, recordsOfResource } from './same-resource';

type Crew = Record<string, Partial<Resource>>;

/**
 * What `rest` holds goes to both projects, as initials pass for IDs only if both sides have them.
 */
function opened(one: Crew, other: Crew, rest: Partial<Schedule> = {}): Schedule {
  const projects = [one, other].map((crew) => {
    const resources = Object.entries(crew).map(([id, special]) => exampleResource(id, special));
    return { schedule: exampleProject({}, [], { resources, ...rest }) };
  });
  return mergeProjects(projects);
}

const ann = { code: 'W-1', name: 'Ann' };

// Each expected string lists the records of one resource, the first project's first. Id 1 on both
// sides becomes `p2~1` in the second if the records differ, but stays one record if they are
// equal. Namesakes pair up in order: 3 joins 1, 4 finds 1 taken by its own project and joins 2,
// and 5 is left alone.
test.each<[string, Crew, Crew, Partial<Schedule>, string[]]>([
  [
    'whoever has the same ID and name, at any price and limit',
    { 1: ann },
    { 1: { ...ann, pricePerUnit: 40, maxUnitsPerHour: 2 } },
    {},
    ['1 p2~1'],
  ],
  ['records of different databases', { 1: ann }, { 7: ann }, {}, ['1 7']],
  ['nobody of another name', { 1: ann }, { 1: { ...ann, name: 'Ben' } }, {}, ['1', 'p2~1']],
  ['nobody with another ID', { 1: ann }, { 1: { ...ann, code: 'W-2' } }, {}, ['1', 'p2~1']],
  ['whoever has other initials', { 1: ann }, { 1: { ...ann, code: 'A' } }, { sourceFormat: 'mspdi' }, ['1 p2~1']],
  ['no namesakes within a project', { 1: ann, 2: ann }, { 3: ann, 4: ann, 5: ann }, {}, ['1 3', '2 4', '5']],
  [
    'not whom the other project knows apart from him',
    { 1: ann },
    { 1: ann, 2: { ...ann, pricePerUnit: 40 } },
    {},
    ['1', '2'],
  ],
])('of two projects, these are one resource: %s', (_, one, other, rest, expected) => {
  const schedule = opened(one, other, rest);
  const records = ({ id }: Resource) => recordsOfResource(schedule, id).map((record) => record.id);
  expect(distinctResources(schedule).map((resource) => records(resource).join(' '))).toEqual(expected);
});

test('a task is offered each resource once, by the record that it goes by or would go by', () => {
  const projects = ['NORTH', 'SOUTH'].map((projectCode, place) => {
    // Prices of 0 and 40 keep the two records apart; equal ones would merge into a single record
    // owned by both projects.
    const resources = [exampleResource('1', { ...ann, pricePerUnit: 40 * place })];
    return { schedule: exampleProject({ A: {} }, [], { projectCode, resources }) };
  });
  const schedule = mergeProjects(projects);
  const [north, south] = schedule.activities;
  const offered = (task: Activity, ...present: string[]) =>
    offeredResources(schedule, task, present).map((resource) => projectsOfRecord(schedule, resource));
  // With record 1 already at work on the southern task, it replaces the southern record instead of
  // being listed beside it.
  expect([offered(north), offered(south), offered(south, '1')]).toEqual([['NORTH'], ['SOUTH'], ['NORTH']]);
});
