/*
 * Compares the stepwise sequence with elementStatesAt, which works out each moment from nothing,
 * over random projects and times. Both get the same schedule, links, profiles and settings, so any
 * difference points to a date or a progress that the sequence missed. Two further tests cover the
 * sharing of state objects and the list of activities under way.
 */
import { expect, test } from 'vitest';
import { randomNumbers } from '../../../basics/random-numbers.fixture';
import { sameJson } from '../../../basics/unchanged';
import type { Activity } from '../../schedule/activity';
import { exampleProject } from '../../schedule/example-project.fixture';
import { profilesWithGrowth } from '../profiles';
import { defaultSimSettings, type ElementState } from '../records';
import { activityPhaseAt } from './phases';
import { compileSequence } from './sequence';
import { elementStatesAt } from './states';
import { activeActivitiesAt } from './under-way';

const profiles = profilesWithGrowth();
const sources = ['current', 'baseline'] as const;
const colorModes = ['profile', 'status', 'plan-vs-actual'] as const;

/** Few dates, so that many fall together; some are missing or the wrong way round, and some links lead nowhere. */
function randomProject(seed: number) {
  const random = randomNumbers(seed * 7919);
  const pick = (count: number) => Math.floor(random() * count);
  // A finish lies between one before its start and ten after it, and each of the two dates can go
  // missing by itself.
  const dates = (missing: number) => {
    const start = pick(30);
    return [start, start + pick(12) - 1].map((date) => (random() < missing ? null : date));
  };
  const activity = (): Partial<Activity> => {
    const [[start, finish], [baselineStart, baselineFinish]] = [dates(0.05), dates(0.3)];
    // Of eight equally likely picks, one gives a summary and one an inactive activity; the other
    // six find undefined, which spreads to nothing.
    const kind = [{ type: 'wbs-summary' as const }, { inactive: true }][pick(8)];
    return { start, finish, baselineStart, baselineFinish, critical: pick(3) === 0, ...kind };
  };
  const schedule = exampleProject(Object.fromEntries(Array.from({ length: 20 }, (_, code) => [code, activity()])));
  const elementIds = Array.from({ length: 30 }, (_, place) => `e${place}`);
  // The ranges overshoot on purpose: e30 and e31 are not among the 30 elements, and id-20 and
  // id-21 not among the 20 activities. With 60 links, many elements get several that compete.
  const links = Array.from({ length: 60 }, () => ({
    elementId: `e${pick(32)}`,
    activityId: `id-${pick(22)}`,
    profileId: profiles[pick(8)]?.id ?? 'deleted',
  }));
  // Steps run from -0.75 to 1.25 in quarters, which floating point holds exactly, so the time can
  // meet the whole-numbered dates.
  let time = pick(40);
  // Small steps either way, which also stand still and land on the very dates, and now and then a jump.
  const times = Array.from({ length: 80 }, () => (time = pick(6) === 0 ? pick(50) - 5 : time + (pick(9) - 3) / 4));
  return { schedule, elementIds, links, times };
}

test.each(colorModes.flatMap((colorMode) => sources.map((dateSource) => ({ colorMode, dateSource }))))(
  'by $colorMode and $dateSource dates, a sequence gives the states worked out anew, and just those that changed',
  (settings) => {
    const sim = { ...defaultSimSettings, ...settings };
    for (let seed = 1; seed <= 12; seed++) {
      const { schedule, elementIds, links, times } = randomProject(seed);
      const sequence = compileSequence(schedule, links, profiles, elementIds, sim);
      // Starts empty so that all elements differ at the first time, when the sequence has to
      // report all of them.
      let before = new Map<string, ElementState>();
      for (const time of times) {
        const { states, changed } = sequence.at(time);
        const expected = elementStatesAt(schedule, links, profiles, elementIds, time, sim);
        expect([...states]).toEqual([...expected]);
        const differing = elementIds.filter((id) => !sameJson(before.get(id), expected.get(id)));
        // Both sides are sorted because the sequence reports elements in the order of the
        // activities it touched.
        expect(changed.toSorted()).toEqual(differing.toSorted());
        // Compares by identity: an element that looks the same must keep the very same object, not
        // an equal one.
        expect(elementIds.filter((id) => before.get(id) !== states.get(id))).toEqual(differing);
        // The sequence changes its one map in place, so without a copy this would already hold the
        // next states at the next comparison.
        before = new Map(states);
      }
    }
  },
  30_000,
);

// At time 9 both activities are finished under the same profile. The last check makes sure that
// freezing a state does not reach the caller's profile, whose look it was made from.
test('elements that look alike share one state, which nobody can change', () => {
  const schedule = exampleProject({ A: { start: 0, finish: 5 }, B: { start: 2, finish: 8 } });
  const links = ['A', 'B'].map((code) => ({ elementId: code, activityId: `id-${code}`, profileId: 'install' }));
  const { states } = compileSequence(schedule, links, profiles, ['A', 'B'], defaultSimSettings).at(9);
  expect(states.get('A')).toBe(states.get('B'));
  expect(Object.isFrozen(states.get('A'))).toBe(true);
  expect(Object.isFrozen(profiles[0].after)).toBe(false);
});

test('the activities under way are those that a search finds, in the very same list while they stay', () => {
  const { schedule, times } = randomProject(1);
  for (const source of sources) {
    let before: readonly Activity[] | undefined;
    for (const time of times) {
      const underWay = activeActivitiesAt(schedule, time, source);
      const found = schedule.activities.filter(
        (activity) => activity.type !== 'wbs-summary' && activityPhaseAt(activity, time, source).phase === 'active',
      );
      expect(underWay).toEqual(found);
      // The list may be a new object only when its content differs, so callers can compare by
      // identity to see whether anything changed.
      expect(underWay === before).toBe(sameJson(before, found));
      before = underWay;
    }
  }
});
