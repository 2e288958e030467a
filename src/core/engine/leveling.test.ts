/*
 * Levels small example projects and checks the new dates, the delays, the warnings and what stays
 * overloaded. Most tests go through one helper, which builds a project with a single crew,
 * schedules it and then levels it, as levelling starts from the dates of a scheduling run. The
 * result is compared with the schedule from before, often by identity, since a levelling that
 * moves nothing has to hand back the same object. Other tests call the comparator, the summary of
 * overloads or the merging of projects directly.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { mergeProjects } from '../merged-projects/merge';
import type { Activity } from '../schedule/activity';
import { at, exampleCalendar, exampleProject } from '../schedule/example-project.fixture';
import type { LevelingOptions } from '../schedule/options';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { levelResources } from './leveling';
import { levelingComparator } from './leveling-order';
import { summarizeOverloads } from './overloads';
import { scheduleProject } from './schedule-project';

/**
 * With 8 units an hour, a day of 8 hours offers 64 units and a week of five days 320. An example
 * activity lasts 40 hours unless told otherwise, so 320 units take the whole crew for its whole
 * span.
 */
const crew: Resource = {
  id: 'crew',
  code: 'CREW',
  name: 'Crew',
  type: 'labor',
  unit: 'h',
  pricePerUnit: 0,
  maxUnitsPerHour: 8,
};

/** Work of the crew, by Activity ID: units in all. */
function work(units: Record<string, number>): Assignment[] {
  // An assignment finds its activity by this id. One that matches no activity is skipped by the
  // levelling without a word, and a test would then see no demand.
  return Object.entries(units).map(([code, remainingQty]) => ({
    id: `asg-${code}`,
    activityId: `id-${code}`,
    resourceId: 'crew',
    budgetQty: remainingQty,
    actualQty: 0,
    remainingQty,
    budgetCost: 0,
    actualCost: 0,
    remainingCost: 0,
  }));
}

type Activities = Parameters<typeof exampleProject>[0];

function leveled(
  activities: Activities,
  links: string[],
  units: Record<string, number>,
  options: Partial<LevelingOptions> = {},
  rest: Partial<Schedule> = {},
) {
  // The rest comes last, so a test can replace the crew or the assignments as well as add
  // calendars and options.
  const project = exampleProject(activities, links, { resources: [crew], assignments: work(units), ...rest });
  const before = scheduleProject(project).schedule;
  const result = levelResources(before, options);
  // Cuts the ISO text down to month, day and hour, such as "03-09T08". The list keeps the order in
  // which the activities were given, so tests may pick from it by position.
  const starts = result.schedule.activities.map(
    ({ code, start }) => `${code} ${new Date(start!).toISOString().slice(5, 13)}`,
  );
  return {
    before,
    ...result,
    starts,
    byCode: (code: string) => result.schedule.activities.find((a) => a.code === code)!,
  };
}

const mandatory: Activity['constraint'] = { type: 'mandatory-start', date: at('2026-03-09 08:00') };
const wednesday: Activity['constraint'] = { type: 'mandatory-start', date: at('2026-03-11 08:00') };
/**
 * Finished on Thursday, before the data date of Monday, 9 March.
 */
const done: Partial<Activity> = {
  status: 'complete',
  actualStart: at('2026-03-02 08:00'),
  actualFinish: at('2026-03-05 17:00'),
};

test('of two activities that need the whole crew, the less important one waits a week', () => {
  // Both ask for 64 units a day from 9 March, 128 against the 64 there are. B goes to the next
  // week, which is 40 working hours later. Its late dates stay as they were, so its float falls
  // from 0 to -40 and it becomes critical.
  const { starts, delayed, byCode, warnings } = leveled({ A: {}, B: {} }, [], { A: 320, B: 320 });
  expect(starts).toEqual(['A 03-09T08', 'B 03-16T08']);
  expect([delayed, byCode('B').leveledDelayHours, byCode('B').totalFloatHours, byCode('B').critical]).toEqual([
    1,
    40,
    -40,
    true,
  ]);
  expect(warnings).toEqual([]);
  // B's priority of 1 comes before the 3 that counts for A, which has none.
  const byPriority = leveled(
    { A: {}, B: { levelingPriority: 1 } },
    [],
    { A: 320, B: 320 },
    { priority: 'leveling-priority' },
  );
  expect(byPriority.starts).toEqual(['A 03-16T08', 'B 03-09T08']);
});

test('an activity that cannot move far enough, or needs too much alone, is reported', () => {
  // B has no float, so the first move already takes it past its late start. It is put back where
  // it was and reported.
  const tight = leveled({ A: {}, B: {} }, [], { A: 320, B: 320 }, { levelWithinFloat: true });
  expect(tight.overloaded).toEqual(['B']);
  expect(tight.schedule).toBe(tight.before);
  expect(tight.warnings[0]).toMatch(/^1 activity stays overloaded: B\. .* could not move within its float\.$/);
  // 400 units in five days are 80 a day, more than the 64 of an idle crew, so no later date would
  // help.
  expect(leveled({ A: {} }, [], { A: 400 }).overloaded).toEqual(['A']);
  // A maximum of 0 counts as no limit at all, not as a crew that can do nothing.
  const unlimited = leveled({ A: {} }, [], { A: 400 }, {}, { resources: [{ ...crew, maxUnitsPerHour: 0 }] });
  expect(unlimited.warnings[0]).toMatch(/^No resource has a max units per hour/);
});

/**
 * The 8 hours that are left fall on Monday, 9 March. As started work is held, others have to make
 * room for it.
 */
const underWay: Partial<Activity> = {
  status: 'in-progress',
  actualStart: at('2026-03-02 08:00'),
  remainingDurationHours: 8,
};

/** "Early" needs the crew on Monday, so "Wait" can do its 8 hours on Tuesday. The project finishes with "Long", on Friday, 20 March. */
test.each<[name: string, waits: boolean, links: string[], activities: Activities]>([
  ['with nothing behind it', true, [], {}],
  ['with just enough time behind it', true, ['Wait FS Next'], { Next: { hours: 64 } }],
  ['with an hour too little', false, ['Wait FS Next'], { Next: { hours: 65 } }],
  ['over a chain', false, ['Wait FS Then', 'Then FS Next'], { Then: {}, Next: { hours: 32 } }],
  ['over a chain with a complete link', false, ['Wait FS Done', 'Done FS Next'], { Done: done, Next: { hours: 72 } }],
  ['over the finish of complete work', false, ['Wait FF Done', 'Done FS Next'], { Done: done, Next: { hours: 72 } }],
  ['to what began with that', true, ['Wait FF Done', 'Done SS Next'], { Done: done, Next: { hours: 72 } }],
  ['by a lag', false, ['Wait FS+16 Next'], { Next: { hours: 56 } }],
  ['from start to start', false, ['Wait SS+8 Next'], { Next: { hours: 72 } }],
  ['from finish to finish', false, ['Wait FF+72 Next'], { Next: { hours: 8 } }],
  ['by the shorter days of others', false, ['Wait FS Next'], { Next: { hours: 36, calendarId: 'mornings' } }],
  ['to a mandatory date', false, ['Wait FS Next'], { Next: { constraint: mandatory } }],
  ['to what is no part of the plan', true, ['Wait FS Next'], { Next: { hours: 72, inactive: true } }],
])('the finish is kept, counted back through successors: %s', (_name, waits, links, activities) => {
  const mornings = standardCalendar('mornings');
  // Only the first span of each day is left. 36 hours of such mornings no longer fit between
  // Wednesday, 11 March, and Friday, 20 March.
  mornings.week = mornings.week.map((spans) => spans.slice(0, 1));
  // If "Wait" works on Tuesday, eight working days remain from Wednesday to 20 March, or 64 hours.
  // So 64 hours behind it fit and 65 do not. The chain needs 40 + 32 = 72 hours, and the lag of 16
  // with 56 hours of work comes to 72 as well.
  const result = leveled(
    { Early: underWay, Wait: { hours: 8 }, Long: { hours: 80 }, ...activities },
    links,
    { Early: 64, Wait: 64 },
    { preserveFinish: true },
    { calendars: [standardCalendar(), mornings] },
  );
  expect(result.projectFinish).toBe(at('2026-03-20 17:00'));
  expect(result.starts[1]).toBe(waits ? 'Wait 03-10T08' : 'Wait 03-09T08');
  // A move that would delay the finish is undone, so "Wait" stays on Monday and is named instead.
  expect(result.overloaded).toEqual(waits ? [] : ['Wait']);
  if (!waits)
    expect(result.warnings[0]).toMatch(/^1 activity stays overloaded: Wait\. .* without delaying the finish\.$/);
});

test('of several open projects, each keeps its own finish', () => {
  const part = (code: string, activities: Activities, units: Record<string, number>) => ({
    schedule: exampleProject(activities, [], { projectCode: code, resources: [crew], assignments: work(units) }),
  });
  // "Wait" ends its project on Friday, 13 March, while "Long" runs for five weeks. If one common
  // finish counted, the second project would lend the first one room that it does not have.
  const merged = mergeProjects([
    part('ONE', { Early: underWay, Wait: {} }, { Early: 64, Wait: 320 }),
    part('TWO', { Long: { hours: 200 } }, {}),
  ]);
  const { schedule } = scheduleProject(merged);
  expect(levelResources(schedule, { preserveFinish: true })).toMatchObject({ schedule, overloaded: ['Wait'] });
  // Without the wish to keep the finish, the same "Wait" moves behind "Early" and nothing stays
  // overloaded.
  expect(levelResources(schedule)).toMatchObject({ delayed: 1, overloaded: [] });
});

test('successors of a delayed activity follow by the rules of the scheduling run', () => {
  // B is the one that has to move, as A comes first by its priority. D must not finish before B
  // does on Friday, 20 March, so its 16 hours begin on Thursday. E starts with B and runs until C
  // finishes.
  const { starts, byCode, schedule } = leveled(
    { A: { levelingPriority: 1 }, B: {}, C: {}, D: { hours: 16 }, E: { type: 'loe' } },
    ['B FS+48 C', 'B FF D', 'B SS E', 'E FF C'],
    { A: 320, B: 320 },
    { priority: 'leveling-priority' },
    { scheduleOptions: { lagCalendar: '24h' } },
  );
  // B ends on Friday 20 March, 17:00. Two days of 24 hours later it is Sunday, so C starts on Monday.
  expect(starts).toEqual(['A 03-09T08', 'B 03-16T08', 'C 03-23T08', 'D 03-19T08', 'E 03-16T08']);
  expect(byCode('E').finish).toBe(byCode('C').finish);
  // A new scheduling run drops the delays, so all five activities come back without one.
  expect(scheduleProject(schedule).schedule.activities.map((a) => a.leveledDelayHours ?? null)).toEqual(
    Array(5).fill(null),
  );
});

test('a delay is handed on through complete work as in the scheduling run, and no milestone lies before it', () => {
  const activities: Activities = { A: {}, B: {}, Done: done, C: {} };
  // C hangs on B only through work that is complete. A itself is left out of the starts, as it
  // never moves here.
  const withOption = (outOfSequence: 'retained-logic' | 'progress-override', type = 'FS') =>
    leveled(
      { ...activities, M: { type: 'finish-milestone' } },
      [`B ${type} Done`, `Done ${type === 'FF' ? 'SS' : 'FS+16'} C`, 'B SS M'],
      { A: 320, B: 320 },
      { priority: 'activity-id' },
      { scheduleOptions: { outOfSequence } },
    ).starts.slice(1);
  // With retained logic, B's delay reaches C through "Done". With progress override, C counts only
  // from the actual finish: 16 hours after Thursday, 5 March, end on Monday, so C starts on
  // Tuesday, 10 March.
  expect(withOption('retained-logic')).toEqual(['B 03-16T08', 'Done 03-02T08', 'C 03-24T08', 'M 03-16T08']);
  expect(withOption('progress-override')).toEqual(['B 03-16T08', 'Done 03-02T08', 'C 03-10T08', 'M 03-16T08']);
  // C starts with "Done" here, and a later finish of B cannot change when that began.
  expect(withOption('retained-logic', 'FF'), 'what starts with it').toContain('C 03-09T08');
});

test('what has begun or is held by a date does not move, but is named when it asks for too much', () => {
  const started: Partial<Activity> = { status: 'in-progress', actualStart: at('2026-03-02 08:00') };
  const manual: Partial<Activity> = { taskMode: 'manual', start: at('2026-03-09 08:00') };
  // Three ways to be held: by work already started, by a mandatory date and by manual placing.
  for (const held of [started, { constraint: mandatory }, manual]) {
    // Held work is booked in order of importance even where it does not fit. Y takes the whole
    // crew first, so only Z is reported.
    const result = leveled({ Y: held, Z: held }, [], { Y: 320, Z: 320 });
    expect(result.schedule).toBe(result.before);
    expect(result).toMatchObject({ delayed: 0, overloaded: ['Z'] });
    expect(result.warnings[0]).toMatch(/^1 activity stays overloaded: Z\. .* does not move\.$/);
  }
});

/** "Free" has work for the whole crew for a week, and could begin on Monday, 9 March. */
test.each<[name: string, day: string, held: Activities[string], work: Partial<Assignment>, links?: string[]]>([
  ['days of work that is done', '11', { ...done, actualFinish: at('2026-03-10 17:00') }, { actualQty: 448 }],
  ['what is left of work under way', '13', underWay, { remainingQty: 64 }, ['Before FS Held']],
  ['a mandatory date', '12', { hours: 8, constraint: wednesday }, { remainingQty: 64 }],
  [
    'the day that a rounded percentage exceeds',
    '10',
    { ...underWay, remainingDurationHours: 8.0008 },
    { remainingQty: 64.0064 },
  ],
])('work finds its place after %s', (_name, day, held, heldWork, links = []) => {
  const [free, other] = work({ Free: 320, Held: 0 });
  // The first case has 448 units done in the seven working days from 2 to 10 March. These fill 9
  // and 10 March, so "Free" begins on the 11th. In the last case, 64.0064 units fill Monday and
  // leave 0.0064 for Tuesday, which is within the tolerance and must not cost "Free" a day.
  const assignments = [free, { ...other, ...heldWork }];
  const { starts, overloaded } = leveled(
    { Free: {}, Before: { hours: 24 }, Held: held },
    links,
    {},
    {},
    { assignments },
  );
  expect([starts[0], overloaded]).toEqual([`Free 03-${day}T08`, []]);
});

test.each<[name: string, link: string, held: Activities[string], days: string[]]>([
  ['to begin', 'B FS C', {}, ['13', '20', '25', '27']],
  ['to begin, with a pause', 'B FS C', { splits: [{ at: 32, gap: 8 }] }, ['13', '20', '26', '30']],
  ['to end', 'B FF C', {}, ['13', '20', '25', '27']],
])('what is left of work under way follows the work for which it waits %s', (_name, link, held, days) => {
  // A fills the first week and B the second. C's remaining 24 hours ask for the whole crew too, so
  // they take 23 to 25 March and D the two days after. The pause comes after 32 of C's 40 hours,
  // of which 16 are done: it works on the 23rd and 24th, rests on the 25th and ends on the 26th.
  const activities = { A: {}, B: {}, C: { ...underWay, remainingDurationHours: 24, ...held }, D: { hours: 16 } };
  const { schedule, overloaded } = leveled(
    activities,
    [link, 'C FS D'],
    { A: 320, B: 320, C: 192, D: 128 },
    { priority: 'activity-id' },
  );
  const finishes = schedule.activities.map(({ finish }) => new Date(finish!).toISOString().slice(8, 10));
  expect([finishes, overloaded]).toEqual([days, []]);
  // Only the remaining work has moved. The actual start is a fact and stays.
  expect(schedule.activities[2].start).toBe(underWay.actualStart);
});

test('a task that was given more days by hand than it has work spreads it over them', () => {
  const longer: Partial<Activity> = {
    taskMode: 'manual',
    start: at('2026-03-09 08:00'),
    finish: at('2026-03-20 17:00'),
  };
  // M has ten working days for its 320 units, which makes 32 a day. With A's 160 units in five
  // days, another 32, the crew is just full. Packed into M's 40 hours, the work would ask for 64 a
  // day and overload the first week.
  expect(leveled({ A: {}, M: longer }, [], { A: 160, M: 320 })).toMatchObject({ delayed: 0, overloaded: [] });
});

test('levelling moves nothing that is not overloaded', () => {
  // Different link types, a negative lag, a pause and a milestone give the levelling many chances
  // to shift a date by working it out anew.
  const links = ['A FS B', 'B SF-8 C', 'A FF+20 D', 'D FS M', 'X FS B'];
  const { schedule, before } = leveled(
    {
      A: {},
      B: { splits: [{ at: 8, gap: 16 }] },
      C: {},
      D: { hours: 12 },
      M: { type: 'finish-milestone' },
      X: { inactive: true },
    },
    links,
    { A: 8, B: 8, C: 8, D: 8, X: 320 },
  );
  // X would fill the crew alongside A, but it is inactive and its 320 units do not count.
  expect(schedule).toBe(before);
});

test('an activity with an expected finish keeps its span when it moves', () => {
  // 8 hours of work, a pause of 16 and another 16 hours of work fill the 40 hours from Monday to
  // the expected finish on Friday. The pause is already within that span; adding it once more
  // after the move would push the finish past 20 March.
  const split = { hours: 24, expectedFinish: at('2026-03-13 17:00'), splits: [{ at: 8, gap: 16 }] };
  const scheduleOptions = { useExpectedFinish: true };
  const { byCode } = leveled({ A: {}, B: split }, [], { A: 320, B: 192 }, {}, { scheduleOptions });
  expect([byCode('B').start, byCode('B').finish]).toEqual([at('2026-03-16 08:00'), at('2026-03-20 17:00')]);
});

test('a logic loop is left as it is', () => {
  const project = exampleProject({ A: {}, B: {}, C: {} }, ['A FS B', 'B FS A'], {
    resources: [crew],
    assignments: work({ C: 8 }),
  });
  // A and B wait for each other, so neither gets its turn. Only C is placed, and the shortfall
  // against the number of activities brings up the warning.
  const result = levelResources(project);
  expect(result.warnings).toEqual(['Some activities sit on a logic loop and were not levelled.']);
  expect(result.projectFinish).toBe(project.dataDate);
});

test('priorities apply in turn, missing codes last, and the Activity ID decides ties', () => {
  const activities = {
    A10: { codes: { Zone: 'East' } },
    A9: { codes: { Zone: 'East' } },
    B: {},
    C: { codes: { Zone: 'West' }, userFields: { Rank: '$1,000' } },
    D: { codes: { Zone: 'West' }, userFields: { Rank: '900 USD' } },
  };
  const schedule = exampleProject(activities, [], { udfDefs: [{ name: 'Rank', type: 'cost' }] });
  // Zone descends, so B, which has none and would otherwise come last, is first. Among the two in
  // West, Rank is read as a cost, and 900 comes before 1,000. A9 and A10 tie on both, and natural
  // order puts 9 before 10.
  const priorities = [{ field: 'code:Zone', desc: true }, { field: 'udf:Rank' }];
  const sorted = schedule.activities.toSorted(levelingComparator({ priorities }, schedule));
  expect(sorted.map(({ code }) => code)).toEqual(['B', 'D', 'C', 'A9', 'A10']);
});

test('work on a calendar of its own finds its place also on days off and holidays of its crew', () => {
  const calendars = [
    standardCalendar(),
    exampleCalendar(Array<string>(7).fill('8-12, 13-17'), 'daily'),
    { ...standardCalendar('crew'), holidays: [at('2026-03-11'), at('2026-03-17')] },
  ];
  const daily = { calendarId: 'daily' };
  // "Week" works seven days in a row, 64 units on each, over the crew's holiday on 11 March and
  // the weekend. "Next" then takes the 16th and 17th, the latter another holiday. If the crew
  // offered nothing on its days off, neither would fit there.
  const { starts, overloaded } = leveled(
    { Week: { ...daily, hours: 56 }, Next: { ...daily, hours: 16 } },
    [],
    { Week: 448, Next: 128 },
    {},
    { calendars, resources: [{ ...crew, calendarId: 'crew' }] },
  );
  expect([starts, overloaded]).toEqual([['Week 03-09T08', 'Next 03-16T08'], []]);
});

test('a resource is left alone where its source says so', () => {
  const resources = [{ ...crew, notLeveled: true as const }];
  const { schedule, before, warnings } = leveled({ A: {}, B: {} }, [], { A: 320, B: 320 }, {}, { resources });
  // The summary leaves such a resource out as well, although A and B together ask for twice its
  // limit.
  expect([schedule, summarizeOverloads(before)]).toEqual([before, []]);
  expect(warnings[0]).toMatch(/is left out of levelling/);
});

test('overloads are summed up by resource', () => {
  const { before, schedule } = leveled({ A: {}, B: {} }, [], { A: 320, B: 160 });
  // A asks for 64 units a day and B for 32, so each of the five days stands at 96. Once B has
  // moved, the peak is exactly the capacity, which is no overload.
  expect(summarizeOverloads(before)).toEqual([{ resourceId: 'crew', peak: 96, capacity: 64, days: 5 }]);
  expect(summarizeOverloads(schedule)).toEqual([{ resourceId: 'crew', peak: 64, capacity: 64, days: 0 }]);
});

test('started work that waits for other work overloads nobody until it goes on', () => {
  // B started on 2 March, but its last 8 hours wait until A ends on Friday, 13 March. Its 64 units
  // belong to Monday, 16 March; spread over the days since its start, they would clash with A.
  const { before, overloaded } = leveled({ A: {}, B: { ...underWay, hours: 24 } }, ['A FS B'], { A: 320, B: 64 });
  expect(before.activities[1].finish).toBe(at('2026-03-16 17:00'));
  expect(summarizeOverloads(before)).toEqual([{ resourceId: 'crew', peak: 64, capacity: 64, days: 0 }]);
  expect(overloaded).toEqual([]);
});

test('another limit changes what there is, and what is asked for is not worked out again', () => {
  const { before } = leveled({ A: {} }, [], { A: 320 });
  let reads = 0;
  const watched = {
    ...before.activities[0],
    // Counts how often the start is read, which shows whether the demand is being worked out
    // again.
    get start() {
      reads++;
      return at('2026-03-09 08:00');
    },
  };
  const schedule = { ...before, activities: [watched] };
  // The schedule and the crew are new objects on each call, while the activities and assignments
  // are shared. Whatever is remembered can therefore hang only on what the calls have in common.
  const overloads = (maxUnitsPerHour: number) =>
    summarizeOverloads({ ...schedule, resources: [{ ...crew, maxUnitsPerHour }] });
  expect(overloads(8)).toEqual([{ resourceId: 'crew', peak: 64, capacity: 64, days: 0 }]);
  const readsForDemand = reads;
  // Half the limit halves the capacity to 32 a day, while the peak of 64 stays.
  expect(overloads(4)).toEqual([{ resourceId: 'crew', peak: 64, capacity: 32, days: 5 }]);
  expect(reads).toBe(readsForDemand);
});

test('what a resource has to do in several ways for one activity counts together', () => {
  const [even] = work({ A: 200 });
  // Evenly spread, 200 units take 40 a day and leave 24. The other 100 average 20 a day but crowd
  // towards the middle of the bell, where they exceed what is left. The 300 units in all would fit
  // into the week's 320, so the overload shows only when both are added up day by day.
  const assignments = [even, { ...even, id: 'along', remainingQty: 100, curveId: 'std-bell' }];
  const { before, overloaded } = leveled({ A: {} }, [], {}, {}, { assignments });
  expect(summarizeOverloads(before)[0].days).toBeGreaterThan(0);
  // A is too much for the crew on its own, so it is reported without a search for a later date.
  expect(overloaded).toEqual(['A']);
});
