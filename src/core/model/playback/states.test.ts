/*
 * Pins down how an element looks at a given day, from its links, profiles, dates and settings, and
 * how far a path has moved its equipment. Most cases go through stateOn, which builds a small
 * schedule with one element and asks elementStatesAt for it. The growth and path tests call their
 * functions directly, with positions worked out by hand.
 */
import { describe, expect, test } from 'vitest';
import { dayMs } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { exampleProject } from '../../schedule/example-project.fixture';
import { profilesWithGrowth } from '../profiles';
import { defaultSimSettings, type EquipmentPath, type SimSettings } from '../records';
import { pathOffsetsAt } from './paths';
import { elementStatesAt, growthClip } from './states';

/** An activity's dates in days, and after them those of its baseline. */
function days(start: number | null, finish: number | null, baselineStart?: number, baselineFinish?: number) {
  // The loose comparison catches undefined as well as null, so baseline days left out become
  // missing dates, while day 0 remains a real one.
  const time = (day?: number | null) => (day == null ? null : day * dayMs);
  return {
    start: time(start),
    finish: time(finish),
    baselineStart: time(baselineStart),
    baselineFinish: time(baselineFinish),
  };
}

/** The state of an element that is linked to some activities, each under a profile. */
function stateOn(day: number, works: [profileId: string, Partial<Activity>][], sim: Partial<SimSettings> = {}) {
  const schedule = exampleProject(Object.fromEntries(works.map(([, activity], place) => [place, activity])));
  const links = works.map(([profileId], place) => ({ elementId: 'e', activityId: `id-${place}`, profileId }));
  // A link that leads nowhere comes first in each case, so the results also show that it is passed
  // over. With no works it is the only link, which leaves the element to the unlinked setting.
  links.unshift({ elementId: 'e', activityId: 'deleted', profileId: 'neutral' });
  const settings = { ...defaultSimSettings, ...sim };
  return elementStatesAt(schedule, links, profilesWithGrowth(), ['e'], day * dayMs, settings).get('e');
}

const hidden = { visible: false, color: null, transparency: 0 };
const shown = (color: string | null = null, transparency = 0) => ({ visible: true, color, transparency });

describe('the state of an element', () => {
  // Day 15 is halfway from 10 to 20, but a quarter of the way from 10 to 30, hence the clip up to
  // 0.25. A milestone is already past at its own time, since the finish is tested with "at or
  // after". A missing finish keeps the activity in the phase before its start, where a removed
  // element is still shown.
  test.each([
    ['is hidden before it is installed', 9, 'install', days(10, 20), hidden],
    ['fades in', 15, 'install', days(10, 20), shown('#2e9d4f', 0.125)],
    ['is itself from the finish on', 20, 'install', days(10, 20), shown()],
    ['is never under way at a milestone', 10, 'remove', days(10, 10), hidden],
    ['waits for ever without a finish', 99, 'remove', days(10, null), shown()],
    ['is never built while inactive', 99, 'install', { ...days(10, 20), inactive: true }, hidden],
    ['takes the first profile for a lost one', 15, 'deleted', days(10, 20), shown('#2e9d4f', 0.125)],
    ['grows', 15, 'install-pour', days(10, 30), { ...shown('#2e9d4f', 0.25), clip: { axis: 'x', lo: 0, hi: 0.25 } }],
  ])('by profile %s', (_, day, profile, dates, state) => {
    expect(stateOn(day, [[profile, dates]])).toEqual(state);
  });

  // The baseline start of 0 and the current finish of 20 put day 10 at one half. By the current
  // start of 15 the element would still be hidden.
  test('by the baseline takes the current date for each that it lacks', () => {
    expect(stateOn(10, [['install', days(15, 20, 0)]], { dateSource: 'baseline' })).toEqual(shown('#2e9d4f', 0.125));
  });

  // Baseline finishes on day 4 make the activity late on day 5, which outweighs both critical and
  // not started. Completion outweighs late, and an inactive activity is never late.
  test.each([
    ['not started', 5, days(10, 20), { visible: false, color: '#b9bec7', transparency: 0.7 }],
    ['in progress', 15, days(10, 20), shown('#2e9d4f')],
    ['critical', 15, { ...days(10, 20), critical: true }, shown('#c2410c')],
    ['late, and then shown before its start', 5, { ...days(10, 20, 0, 4), critical: true }, shown('#d64545')],
    ['complete', 20, days(10, 20, 0, 4), shown('#6f7682')],
    [
      'not late while inactive',
      20,
      { ...days(10, 20, 0, 4), inactive: true },
      { ...hidden, color: '#b9bec7', transparency: 0.7 },
    ],
  ])('by status is %s', (_, day, activity, state) => {
    // The profile is one that grows, yet no expected state has a clip: in this mode growth plays
    // no part.
    expect(stateOn(day, [['install-rise', activity]], { colorMode: 'status' })).toEqual(state);
  });

  // On day 50 the current progress is compared with that of the baseline: 0.50 against 0.49 is on
  // plan, 0.50 against 0.47 is ahead, and 0.47 against 0.50 is behind. Once both are finished the
  // colour goes.
  test.each([
    ['not yet due', 5, days(10, 20, 8, 18), hidden],
    ['on plan within two hundredths', 50, days(0, 100, 1, 101), shown('#3b7dd8')],
    ['ahead', 50, days(0, 100, 3, 103), shown('#2e9d4f')],
    ['behind', 50, days(3, 103, 0, 100), shown('#d64545')],
    ['behind and not begun', 50, days(60, 160, 0, 100), shown('#d64545', 0.45)],
    ['done by both', 160, days(60, 160, 0, 100), shown()],
  ])('against the plan is %s', (_, day, dates, state) => {
    expect(stateOn(day, [['install', dates]], { colorMode: 'plan-vs-actual' })).toEqual(state);
  });

  // On day 10, under way beats finished, and finished beats waiting. Within a phase the later
  // start, the later finish or the nearer start to come decides: a finish on day 6 beats one on
  // day 5, and a start on day 20 beats one on day 21. An inactive activity loses even to one that
  // starts on day 50.
  test.each([
    ['under way before finished', days(0, 5), days(8, 20), 'second'],
    ['finished before waiting', days(20, 30), days(0, 5), 'second'],
    ['what counts, however far off', { ...days(0, 5), inactive: true }, days(50, 60), 'second'],
    ['the latest start under way', days(2, 40), days(8, 20), 'second'],
    ['the latest finish', days(3, 5), days(0, 6), 'second'],
    ['the earliest start to come', days(21, 22), days(20, 30), 'second'],
    ['the first link on a tie', days(8, 20), days(8, 30), 'first'],
  ])('with several links follows %s', (_, first, second, winner) => {
    const works: Parameters<typeof stateOn>[1] = [
      ['install', first],
      ['remove', second],
    ];
    expect(stateOn(10, works)).toEqual(stateOn(10, [works[winner === 'first' ? 0 : 1]]));
    // A winner by rank must win in either order. The tie is left out, because there the order
    // itself decides.
    if (winner === 'second') expect(stateOn(10, works.toReversed())).toEqual(stateOn(10, works));
  });

  test('without a sound link follows the setting', () => {
    const states = (['ghost', 'hide', 'show'] as const).map((unlinked) => stateOn(0, [], { unlinked }));
    expect(states).toEqual([shown('#c9ced6', 0.85), hidden, shown()]);
  });
});

// A fraction above 1 is held at 1, so 7 gives the full extent, and a quarter from the top keeps
// 0.75 to 1.
test('growth keeps the side that it starts from', () => {
  expect(growthClip('top-down', 0.25)).toEqual({ axis: 'y', lo: 0.75, hi: 1 });
  expect(growthClip('south-north', 7)).toEqual({ axis: 'z', lo: 0, hi: 1 });
  expect(growthClip('none', 0.5)).toBeNull();
});

describe('equipment on a path', () => {
  const schedule = exampleProject({ A: days(10, 18, 0, 8) });
  // The legs are 3 and 1 long, 4 in all, and the activity takes 8 days, so the crane covers half a
  // unit a day.
  const path: EquipmentPath = {
    id: 'p',
    name: 'Path 1',
    activityId: 'id-A',
    elementIds: ['crane'],
    points: [
      [5, 0, 5],
      [5, 0, 8],
      [6, 0, 8],
    ],
    orient: true,
  };
  // Each change makes one more path for the same crane, in the given order, which lets a case test
  // which path wins.
  const motionOn = (day: number, ...changes: Partial<EquipmentPath>[]) => {
    const paths = changes.map((change) => ({ ...path, ...change }));
    return pathOffsetsAt(schedule, paths, day * dayMs).get('crane');
  };

  // On day 16 the crane has gone exactly 3 and stands on the corner. It still has the heading of
  // the first leg, as the next one begins only beyond its end. Half a unit later it has turned by
  // a quarter towards +x.
  test.each([
    [0, [0, 0, 0], 0],
    [14, [0, 0, 2], 0],
    [16, [0, 0, 3], 0],
    [17, [0.5, 0, 3], Math.PI / 2],
    [99, [1, 0, 3], Math.PI / 2],
  ])('on day %i has moved by %j and turned by %d', (day, offset, yaw) => {
    expect(motionOn(day, {})).toEqual({ offset, yaw });
  });

  // The path of a deleted activity is dropped, so the one before it wins, with no turn. Two equal
  // points make a leg of length zero, which must not be divided by, and a single point is no path
  // at all. By the baseline, day 4 of 8 is halfway, 2 units along.
  test('follows the last usable path, by the chosen dates, and turns only when asked to', () => {
    const [first] = path.points;
    expect(motionOn(99, {}, { orient: false }, { activityId: 'deleted' })).toEqual({ offset: [1, 0, 3], yaw: 0 });
    expect(motionOn(14, { points: [first, first] })).toEqual({ offset: [0, 0, 0], yaw: 0 });
    expect(motionOn(14, { points: [first] })).toBeUndefined();
    expect(pathOffsetsAt(schedule, [path], 4 * dayMs, 'baseline').get('crane')?.offset).toEqual([0, 0, 2]);
  });
});
