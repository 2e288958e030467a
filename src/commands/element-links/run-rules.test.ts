import { beforeEach, expect, test, vi } from 'vitest';
import type { LinkRule } from '../../core/model/records';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { findLinkRules, runLinkRules } from './run-rules';

/** What the planner does in the pause after each step. */
let meanwhile: (share: number) => void;

vi.mock('../../ui/timing', () => ({
  afterNextPaint: async () => {},
  runInSteps: async (steps: Generator<number>) => {
    let step = steps.next();
    // The hook runs between two steps, just where a planner could get a turn; the value that the
    // generator returns is the result of the run.
    for (; !step.done; step = steps.next()) meanwhile(step.value);
    return step.value;
  },
}));

const project = projectStore.getState;
const byName: LinkRule = {
  id: 'r',
  elementProperty: 'Name',
  activityField: 'name',
  match: 'contains',
  caseSensitive: false,
  profileId: 'install',
};
const byHand = { elementId: 'e0', activityId: 'other', profileId: 'remove' };

/** A project in which every element has the name of every activity. */
function open(count: number): void {
  const numbers = [...Array(count).keys()];
  project().setSchedule(exampleProject(Object.fromEntries(numbers.map((n) => [`A${n}`, { name: 'a' }]))));
  const elements = numbers.map((n) => ({ id: `e${n}`, expressId: n, ifcType: 'IfcWall', name: 'a', properties: {} }));
  projectStore.setState({ baseElements: elements, elements });
  project().setLinks([]);
}

beforeEach(() => {
  meanwhile = () => {};
  open(2);
});

test('a link made by hand during a run stays, and a second run reports the same', async () => {
  meanwhile = (share) => {
    // The check for no links lets this happen only once. A change at every pass would make the
    // merge begin anew each time.
    if (share === 1 && project().links.length === 0) project().setLinks([byHand]);
  };
  for (const _ of [1, 2]) {
    await runLinkRules([byName]);
    expect(project().status).toBe('Rules created 4 links on 2 elements.');
    // Two elements by two activities make 4 links, and the one made by hand is the fifth. The
    // second run makes the same 4 pairs, so nothing is added.
    expect([project().links.length, project().links[0]]).toEqual([5, byHand]);
  }
});

test('nothing that was found in one model is applied to the next', async () => {
  meanwhile = () => projectStore.setState({ baseElements: [], elements: [] });
  await runLinkRules([byName]);
  expect([project().links, project().busy]).toEqual([[], false]);
  open(2);
  expect(await findLinkRules()).toBeNull();
  expect(project().status).toContain('replaced meanwhile');
});

test('a rule that would make millions of links is refused and changes nothing', async () => {
  // 5,000 elements by 5,000 activities would be 25 million links.
  open(5000);
  project().setLinks([byHand]);
  await runLinkRules([byName]);
  expect(project().status).toMatch(/^Linking failed: the rule on Name .* more than 500,000/);
  expect(project().links).toEqual([byHand]);
}, 30_000);
