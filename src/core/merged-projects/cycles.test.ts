/*
 * Checks by random trial that opening projects together and storing them apart again, over and
 * over, changes nothing of what they say. Projects with clashing record ids go through
 * mergeProjects and splitProjects in several rounds. After each round contentOf renders them as
 * text without those ids, which must equal the text taken before the first. All choices draw on
 * one seed, so adding or moving a draw changes every project after it.
 */
import { expect, test } from 'vitest';
import { makeTree, pathTo } from '../../basics/tree';
import { standardCalendar } from '../calendar/calendar';
import { exampleProject } from '../schedule/example-project.fixture';
import { activityCalendar, byId } from '../schedule/lookups';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { mergeProjects } from './merge';
import { splitProjects } from './split';

let seed = 5;

function random(count: number): number {
  // The modulus is prime, so the seed never becomes 0, and the product stays exact in a double.
  // From 5 the first step gives 241355, for which random(3) returns 2.
  seed = (seed * 48271) % 2147483647;
  return seed % count;
}

const oneOf = <Item>(items: readonly Item[]): Item => items[random(items.length)];

/** A project whose records have the ids 1, 2, 3 like those of every other, but seldom the same content. */
function randomProject(code: string): Schedule {
  // Only leading ids are dropped, so 3 is in every project and clashes in each merge.
  const ids = ['1', '2', '3'].slice(random(3));
  const nameOf = () => oneOf(['x', 'y']);
  const calendars = ids.map((id) => ({ ...standardCalendar(id), hoursPerDay: 7 + random(2) }));
  const resources = ids.map((id): Resource => {
    return { id, code: id, name: nameOf(), type: 'labor', unit: 'h', pricePerUnit: 1, calendarId: oneOf(ids) };
  });
  // A parent is the account just before, so no loop can arise.
  const costAccounts = ids.map((id, index) => ({
    id,
    code: id,
    name: nameOf(),
    parentId: index > 0 && random(2) ? ids[index - 1] : null,
  }));
  const activities = { A: { calendarId: oneOf([...ids, null]) }, B: {}, C: {} };
  const units = { budgetQty: 1, actualQty: 0, remainingQty: 1, budgetCost: 0, actualCost: 0, remainingCost: 0 };
  const assignments = ids.map((id): Assignment => {
    return { id, activityId: oneOf(['id-A', 'id-B']), resourceId: oneOf(ids), costAccountId: oneOf(ids), ...units };
  });
  // Reversed, children stand before their parents in the list.
  const lists = { calendars, resources, costAccounts: costAccounts.reverse(), assignments };
  return exampleProject(activities, ['A FS B'], {
    projectCode: code,
    defaultCalendarId: oneOf([...ids, null]),
    ...lists,
  });
}

/** What a project says, whatever ids it says it with. */
function contentOf(schedule: Schedule): string[] {
  const { activities, assignments, calendars, resources, costAccounts = [] } = schedule;
  const accounts = makeTree(costAccounts, () => 0);
  const work = assignments.map(({ activityId, resourceId, costAccountId }) => {
    const { name, calendarId } = byId(resources).get(resourceId)!;
    const path = pathTo(accounts, costAccountId).map((account) => account.code + account.name);
    return `${byId(activities).get(activityId)!.code} ${name} ${byId(calendars).get(calendarId!)!.hoursPerDay} ${path.join('.')}`;
  });
  return [...activities.map((one) => `${one.code} ${activityCalendar(schedule, one).hoursPerDay}`), ...work].sort();
}

test('projects keep what they say however often and in whatever order they are opened together', () => {
  for (let run = 0; run < 100; run++) {
    let stored = ['P', 'Q', 'R'].map(randomProject);
    const before = new Map(stored.map((project) => [project.projectCode, contentOf(project)]));
    for (let cycle = 0; cycle < 4; cycle++) {
      // Moves the first one or two to the end: P, Q, R becomes Q, R, P or R, P, Q.
      stored.push(...stored.splice(0, 1 + random(2)));
      const open = stored.slice(0, 2 + random(2)).map((schedule) => ({ schedule }));
      stored = [...splitProjects(mergeProjects(open)).map(({ schedule }) => schedule), ...stored.slice(open.length)];
      for (const project of stored) expect(contentOf(project)).toEqual(before.get(project.projectCode));
    }
    // The compared text has no ids, so a duplicate among them needs a check of its own.
    for (const { calendars, resources } of stored) {
      for (const records of [calendars, resources])
        expect(new Set(records.map(({ id }) => id)).size).toBe(records.length);
    }
  }
});
