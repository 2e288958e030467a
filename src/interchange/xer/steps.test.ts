/*
 * Sends a large project through export, opening and reading in steps, and checks both the outcome
 * and the reported progress. A helper drives each generator by hand to its end, so that the shares
 * it yields can be looked at before its return value is passed on.
 */
import { expect, test } from 'vitest';
import type { Steps } from '../../basics/steps';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { openXerFileInSteps, readXerScheduleInSteps } from './read-schedule';
import { exportXer, exportXerInSteps } from './write-schedule';

/** The result of work that has to come in several steps, with a share that never falls. */
function stepped<Result>(steps: Steps<Result>): Result {
  const shares: number[] = [];
  let step = steps.next();
  for (; !step.done; step = steps.next()) shares.push(step.value);
  // At least four shares must come, so work done in one go fails here.
  expect(shares.length).toBeGreaterThan(3);
  // Equal to its sorted self only if no share falls and all lie from 0 to 1.
  expect([0, ...shares, 1]).toEqual([0, ...shares, 1].sort((a, b) => a - b));
  return step.value;
}

test('a project of many steps is written and read whole, in the code page that only its last line shows', () => {
  const names = [...Array.from({ length: 3000 }, (_, index) => `Task ${index}`), 'Béton'];
  const project = exampleProject(Object.fromEntries(names.map((name, index) => [`A${index}`, { name }])));
  const tables = stepped(openXerFileInSteps(exportXer(project).bytes));
  const read = stepped(readXerScheduleInSteps(tables));
  expect(read.activities.map(({ name }) => name)).toEqual(names);

  // Windows-1252 has no "Ω", so each of the 3001 names loses one character.
  const greek = { ...read, activities: read.activities.map((activity) => ({ ...activity, name: 'Ω' })) };
  expect(stepped(exportXerInSteps(greek, () => {}))).toMatchObject({ lostCharacters: names.length });
});
