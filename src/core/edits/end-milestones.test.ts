import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { findActivityByCode } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { withEndMilestones } from './end-milestones';
import { linkChain } from './relationships';

const held = { type: 'start-on-or-after', date: at('2026-03-09 08:00') } as const;
const plan = (rest: Partial<Schedule> = {}) =>
  exampleProject(
    { A: {}, M: { type: 'milestone' }, H: { type: 'milestone', constraint: held }, B: {} },
    ['M FS B'],
    rest,
  );

test.each<[string, Partial<Schedule>, string, string]>([
  ['one that now follows work is reached as that ends', {}, 'M', 'finish-milestone'],
  ['one that is held at a date stays there', {}, 'H', 'milestone'],
  ['P6 leaves the choice to the planner', { sourceFormat: 'xer' }, 'M', 'milestone'],
])('%s', (_, rest, code, type) => {
  const before = plan(rest);
  const linked = linkChain(before, ['id-A', `id-${code}`]).schedule;
  const after = withEndMilestones(before, linked);
  expect(findActivityByCode(after.activities, code)?.type).toBe(type);
  // Without its links it begins something again.
  const unlinked = withEndMilestones(after, { ...after, relationships: before.relationships });
  expect(findActivityByCode(unlinked.activities, code)?.type).toBe('milestone');
});
