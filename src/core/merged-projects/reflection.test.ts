/*
 * Merges small projects from end to end and checks the schedule that comes out, the number of
 * conflicts and the report. A merge starts from one copied state, from which a source and a
 * reflection are made and then changed apart, so a case only has to say what either side did.
 * Builders that make a record of a given name for the lists and registers let the broad cases
 * cover them at once, while the narrower ones follow one rule each with traced values. Near the
 * end the merge also runs without a copied state, and the choice of the next project code is
 * checked by itself.
 */
import { describe, expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { standardCalendar } from '../calendar/calendar';
import { assignBaseline, createBaseline, refreshBaseline } from '../edits/baselines';
import { renameCodeType, withCodeTypeEdit } from '../edits/code-type-edits';
import { type Activity, makeActivity } from '../schedule/activity';
import { agreedOn, leftOver } from '../schedule/baselines';
import {
  exampleAssignment,
  exampleBaseline,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import type { RegisterKind, RegisterRow, Schedule } from '../schedule/schedule';
import { keptSource, makeReflection, mergeReflectionInSteps } from './reflection';

/** As it comes back from where it was stored: nothing is shared any more. */
const stored = (schedule: Schedule): Schedule => JSON.parse(JSON.stringify(schedule));

/** What a merge makes of a source and its reflection, which have both been changed since the copy was made. */
function merge(copied: Schedule, change: { source?: (s: Schedule) => Schedule; copy?: (s: Schedule) => Schedule }) {
  // A side without a change still goes through JSON once more, which alters nothing in its
  // content.
  const { source = stored, copy = stored } = change;
  // The change of the copy comes after makeReflection, so it works on a project that already has
  // its new code, name and reflectionOf.
  const reflection = copy(stored(makeReflection(copied, { dbId: 'db' })));
  // Source, reflection and kept state are parsed separately and have no object in common. The
  // merge therefore has to tell by content what is unchanged, as comparing references would find
  // everything changed.
  return resultOf(mergeReflectionInSteps(source(stored(copied)), reflection, keptSource(stored(copied))));
}

/**
 * Keys of Schedule whose value is no array are mapped to never and drop out. The -? makes optional
 * lists required, which is why recordOf fails to compile when a list has no maker.
 */
type Lists = {
  [List in keyof Schedule as NonNullable<Schedule[List]> extends readonly unknown[] ? List : never]-?: NonNullable<
    Schedule[List]
  >;
};

/** What every list can hold, for a name; the compiler asks for that of a new list. */
const recordOf: { [List in Exclude<keyof Lists, 'eps' | 'projects'>]: (name: string) => Lists[List][number] } = {
  activities: (id) => makeActivity({ id, code: id, name: id }),
  wbs: (id) => ({ id, parentId: null, code: id, name: id, seq: 0 }),
  // The successor is the activity that has the same name, so both ends exist when filled adds the
  // two together. A link with a missing end would be dropped by the merge and the comparison would
  // fail.
  relationships: (id) => ({ id, predecessorId: 'id-A', successorId: id, type: 'SS', lagHours: id.length }),
  calendars: (id) => standardCalendar(id, id),
  resources: (id) => exampleResource(id),
  // The role is the one made under the same name, while activity and resource are those of the
  // plan.
  assignments: (id) => ({ ...exampleAssignment('A', 'crew'), id, roleId: id }),
  roles: (id) => ({ id, code: id, name: id, pricePerUnit: 0 }),
  shifts: (id) => ({ id, name: id, periods: [] }),
  curves: (id) => ({ id, name: id, values: [1, 2] }),
  costAccounts: (id) => ({ id, parentId: null, code: id, name: id }),
  obs: (id) => ({ id, parentId: null, name: id }),
  expenseCategories: (name) => name,
  notebookTopics: (name) => name,
  codeTypes: (name) => ({ name, values: [{ value: name }] }),
  resourceCodeTypes: (name) => ({ name, values: [] }),
  projectCodeTypes: (name) => ({ name, values: [] }),
  udfDefs: (name) => ({ name, type: 'text' }),
  stepTemplates: (name) => ({ name, steps: [{ name: 'Dig', weight: 1 }] }),
  budgetChanges: (id) => ({ id, wbsId: null, date: 0, amount: 1, reason: id, responsible: '', status: 'pending' }),
  fundingSources: (id) => ({ id, parentId: null, name: id }),
  funding: (id) => ({ id, wbsId: null, sourceId: id, amount: 1 }),
  // These rows have neither id nor name, so the month stands in as the name by which nameOf finds
  // them.
  spendingPlan: (month) => ({ wbsId: null, month, spending: 1 }),
  baselines: (id) => exampleBaseline({}, { id, name: id, budgets: {} }),
  periods: (id) => ({ id, date: 0, name: id, actuals: {} }),
  financialPeriods: (id) => ({ id, name: id, start: 0, finish: 1 }),
  // Here the name is the predecessor's project, the last field that nameOf tries.
  externalRelationships: (name) => ({
    ...{ predecessorProject: name, predecessorCode: 'X', successorId: 'id-A' },
    ...{ type: 'FS', lagHours: 0 },
  }),
};

/**
 * The column that holds a row's title in each register. As a Record over RegisterKind it must get
 * an entry for every new kind.
 */
const registerKinds: Record<RegisterKind, string> = {
  issues: 'Issue Name',
  risks: 'Risk Name',
  documents: 'Title',
  expenses: 'Expense Item',
  thresholds: 'Parameter',
};

/** A project that has, beside two linked activities, one record for each name in every list and register. */
function filled(schedule: Schedule, ...names: string[]): Schedule {
  const lists = Object.entries(recordOf).map(([list, make]) => {
    // New records go behind those already there, so filling a project twice keeps the first
    // records.
    return [list, [...((schedule[list as keyof Schedule] as unknown[]) ?? []), ...names.map((name) => make(name))]];
  });
  const registers = Object.entries(registerKinds).map(([kind, title]) => {
    const rows = names.map((id): RegisterRow => ({ id, activityId: null, values: { [title]: id, Owner: 'Ann' } }));
    return [kind, [...(schedule.registers?.[kind as RegisterKind] ?? []), ...rows]];
  });
  return { ...schedule, ...Object.fromEntries(lists), registers: Object.fromEntries(registers) };
}

const plan = exampleProject({ A: {}, B: {} }, ['A FS B'], { resources: [exampleResource('crew')] });

describe('merging a reflection into a source that has changed since', () => {
  /** What somebody has made of a project: in all lists one record has gone, and another has a new field. */
  const edited = (schedule: Schedule, gone: string, field: string): Schedule =>
    JSON.parse(JSON.stringify(schedule), (_key, value) => {
      // The reviver sees inner values before outer ones, so a record has its new field before the
      // array around it is filtered. Plain strings such as expense categories have no name here
      // and stay as they are.
      if (!Array.isArray(value)) return nameOf(value) === 'old' ? { ...value, [field]: 1 } : value;
      // The first comparison removes entries of lists of plain strings, the second removes
      // records.
      return value.filter((item) => item !== gone && nameOf(item) !== gone);
    });
  const nameOf = (item: { [key: string]: unknown } | null) =>
    item?.id ?? item?.name ?? item?.month ?? item?.predecessorProject;

  // In the first row both sides only add records. In the second, each also deletes a record that
  // the other leaves alone and gives 'old' a field of its own, so of the three copied names only
  // 'old' is expected to stay.
  test.each([
    ['were empty', plan, []],
    ['had records', filled(plan, 'old', 'gone here', 'gone there'), ['old']],
  ])('finds what both have changed in lists that %s', (_, copied, kept) => {
    const { schedule, conflicts } = merge(copied, {
      source: (source) => filled(edited(source, 'gone here', 'here'), 'of source'),
      copy: (copy) => filled(edited(copy, 'gone there', 'there'), 'of copy'),
    });
    // Adds the source's field before the copy's. The order matters, because sorted compares
    // records as JSON text, where the order of keys counts.
    const expected = filled(edited(edited(filled(plan, ...kept), '', 'here'), '', 'there'), 'of source', 'of copy');
    /** Whose records come first does not matter. */
    const sorted = (value: unknown) =>
      JSON.parse(JSON.stringify(value), (_key, inner) =>
        Array.isArray(inner) ? inner.map((item) => JSON.stringify(item)).sort() : inner,
      );
    // Goes by the fields of the expected project, so what the merge adds of its own, such as
    // namedByFiles, is not compared.
    for (const field of Object.keys(expected) as (keyof Schedule)[]) {
      expect([field, sorted(schedule[field])]).toEqual([field, sorted(expected[field])]);
    }
    // Both sides changed the record 'old', but in different fields, which is no conflict.
    expect(conflicts).toBe(0);
  });

  // The pattern puts new- before each id and each field ending in Id: "activityId":"id-A" becomes
  // "activityId":"new-id-A". Null has no opening quote and an empty id is ruled out by the
  // lookahead, so neither is touched.
  test.each(['source', 'copy'])('finds all records again once the %s has other ids', (side) => {
    /** Baselines and periods are in no file, so they keep their ids. */
    const numberedAnew = ({ baselines, periods, financialPeriods, ...inFiles }: Schedule): Schedule => ({
      ...JSON.parse(JSON.stringify(inFiles).replace(/"(id|\w+Id)":"(?!")/g, '"$1":"new-')),
      ...{ baselines, periods, financialPeriods },
    });
    const copied = filled(plan, 'old', 'gone here', 'gone there');
    const [source, copy] = [
      (schedule: Schedule) => edited(schedule, 'gone here', 'here'),
      (schedule: Schedule) => edited(schedule, 'gone there', 'there'),
    ];
    // The ids change after the edit, since edited looks records up by their old names and would no
    // longer find 'old' as 'new-old'.
    const updated =
      side === 'source'
        ? { source: (s: Schedule) => numberedAnew(source(s)), copy }
        : { source, copy: (s: Schedule) => numberedAnew(copy(s)) };
    const { schedule, conflicts, report } = merge(copied, updated);
    const expected = merge(copied, { source, copy });
    // Whichever side was numbered anew, the result has the new ids; otherwise it equals the merge
    // in which no id changed.
    expect(schedule).toEqual(numberedAnew(expected.schedule));
    expect([conflicts, report]).toEqual([0, expected.report]);
  });

  test('joins the fields of a record and the entries of a field, and tells where both have changed one', () => {
    const [first, second] = plan.activities;
    const issue = { id: 'i', activityId: null, values: { Issue: 'Crane', Owner: 'Ann', Status: 'Open' } };
    const copied = { ...plan, registers: { issues: [issue] }, codeTypes: [{ name: 'Area', values: [{ value: 'N' }] }] };
    const { schedule, conflicts, report } = merge(copied, {
      source: (source) => ({
        ...source,
        activities: [{ ...first, name: 'Dig', originalDurationHours: 80, start: 5, codes: { Area: 'S' } }, second],
        registers: { issues: [{ ...issue, values: { ...issue.values, Owner: 'Bob' } }] },
        codeTypes: [{ name: 'Area', values: [{ value: 'N' }, { value: 'S' }] }],
        scheduleOptions: { lagCalendar: '24h' },
        calendars: [{ ...standardCalendar(), holidays: [1, 2] }],
      }),
      copy: (copy) => ({
        ...copy,
        activities: [{ ...first, name: 'Pour', start: 7, codes: { constructor: 'X' }, constraint: null }, second],
        registers: { issues: [{ ...issue, values: { ...issue.values, Status: 'Closed' } }] },
        codeTypes: [{ name: 'Area', values: [{ value: 'N', color: '#ff0000' }, { value: 'W' }] }],
        scheduleOptions: { criticalBy: 'longest-path' },
        calendars: [{ ...standardCalendar(), holidays: [3] }],
      }),
    });
    // Both sides changed the name and the copy's wins. The duration was changed by the source
    // alone and stays 80.
    expect(schedule.activities[0]).toMatchObject({ name: 'Pour', originalDurationHours: 80, start: 7 });
    // Every plain object inherits a property called constructor, so a code type of that name shows
    // whether entries are looked up as own properties only.
    expect(schedule.activities[0].codes).toEqual({ Area: 'S', constructor: 'X' });
    expect(schedule.registers!.issues![0].values).toEqual({ Issue: 'Crane', Owner: 'Bob', Status: 'Closed' });
    // The copy's values come first, then those only the source has added. The holidays below
    // follow the same order.
    expect(schedule.codeTypes![0].values).toEqual([{ value: 'N', color: '#ff0000' }, { value: 'W' }, { value: 'S' }]);
    expect(schedule.scheduleOptions).toEqual({ lagCalendar: '24h', criticalBy: 'longest-path' });
    expect(schedule.calendars[0].holidays).toEqual([3, 1, 2]);
    // The one conflict is the name: the start of work that is not scheduled by hand differs too,
    // but is not counted. The duration is missing from the fields because the report compares with
    // the source of today, which already had 80. The four others are the issue, the code type, the
    // options and the calendar.
    expect([conflicts, report.changed, report.othersChanged]).toEqual([
      1,
      [{ code: 'A', fields: ['start', 'name', 'codes'] }],
      4,
    ]);
  });

  // With 25 percent done, 30 hours left belong to a duration of 40. Once the other side makes it
  // 80, 60 have to be left, a number that neither side has entered.
  const begun = { status: 'in-progress', actualStart: 5, percentComplete: 25, remainingDurationHours: 30 } as const;
  const ended = {
    ...begun,
    status: 'complete',
    actualFinish: 9,
    percentComplete: 100,
    remainingDurationHours: 0,
  } as const;
  const longer = { originalDurationHours: 80, remainingDurationHours: 80 };
  const byHand = { taskMode: 'manual' } as const;
  // The last column counts conflicts. Work done in the source but in progress in the copy gives
  // three: status, percent complete and remaining duration. Its actual finish was set by one side
  // only, yet must become null, as work in progress has no finish. Duration and remaining duration
  // made longer together count once, and of work moved by hand the start counts but seq does not.
  test.each<[string, Partial<Activity>, Partial<Activity>, Partial<Activity>, number]>([
    ['was done since', ended, longer, { ...ended, originalDurationHours: 80 }, 0],
    ['has begun since', begun, longer, { ...begun, ...longer, remainingDurationHours: 60 }, 0],
    ['has begun in the copy', longer, begun, { ...begun, ...longer, remainingDurationHours: 60 }, 1],
    ['is done, but not in the copy', ended, begun, { ...begun, actualFinish: null }, 3],
    ['both have made longer', { originalDurationHours: 50, remainingDurationHours: 50 }, longer, longer, 1],
    ['both have moved by hand', { ...byHand, start: 5, seq: 1 }, { ...byHand, start: 7, seq: 2 }, { start: 7 }, 1],
  ])('work that %s has a progress that fits together', (_, ofSource, ofCopy, expected, count) => {
    const change = (fields: Partial<Activity>) => (schedule: Schedule) => {
      const [first, second] = schedule.activities;
      return { ...schedule, activities: [{ ...first, ...fields }, second] };
    };
    const { schedule, conflicts } = merge(plan, { source: change(ofSource), copy: change(ofCopy) });
    expect(schedule.activities[0]).toMatchObject(expected);
    expect(conflicts).toBe(count);
  });

  // The share still left applies to the doubled budget. With 20 of 40 units left, half of 80 is
  // left, so 40 units and a cost of 400; with none left, both stay 0 instead of taking the copy's
  // 80 and 800.
  test.each([
    ['done', { actualQty: 40, remainingQty: 0, actualCost: 400, remainingCost: 0 }, [0, 0]],
    ['half done', { actualQty: 20, remainingQty: 20, actualCost: 200, remainingCost: 200 }, [40, 400]],
  ])('of units that were doubled in the copy, those of work that is %s in the source are not left', (_, done, left) => {
    const planned = { ...exampleAssignment('A', 'crew'), ...{ budgetQty: 40, remainingQty: 40, remainingCost: 400 } };
    const change = (fields: Partial<Assignment>) => (schedule: Schedule) => {
      return { ...schedule, assignments: [{ ...planned, ...fields }] };
    };
    // Calling change without fields puts the planned assignment into the copied state, so both
    // sides are compared with it.
    const { schedule, conflicts } = merge(change({})(plan), {
      source: change(done),
      copy: change({ budgetQty: 80, remainingQty: 80, remainingCost: 800 }),
    });
    const [{ budgetQty, actualQty, remainingQty, remainingCost }] = schedule.assignments;
    expect([budgetQty, actualQty, remainingQty, remainingCost]).toEqual([80, done.actualQty, ...left]);
    expect(conflicts).toBe(0);
  });

  test.each(['source', 'copy'])('follows a code type that the %s has renamed', (side) => {
    const [first, second] = plan.activities;
    const codes = { Area: 'N' };
    const copied = { ...plan, activities: [{ ...first, codes }, second], codeTypes: [{ name: 'Area', values: [] }] };
    const rename = (schedule: Schedule) => {
      const types = schedule.codeTypes!;
      return withCodeTypeEdit(schedule, types, renameCodeType(types[0], 'Zone'));
    };
    const recode = ({ activities: [one, ...others], ...rest }: Schedule): Schedule => {
      return { ...rest, activities: [{ ...one, codes: { Area: 'S' } }, ...others] };
    };
    // The side that recodes still writes under Area, so the merge has to carry its S over to Zone
    // in either direction.
    const changes = side === 'source' ? { source: rename, copy: recode } : { source: recode, copy: rename };
    const { schedule, conflicts } = merge(copied, changes);
    expect([schedule.activities[0].codes, conflicts]).toEqual([{ Zone: 'S' }, 0]);
    expect(schedule.codeTypes).toMatchObject([{ name: 'Zone', formerNames: ['Area'] }]);
  });

  test('leaves the source its name, its place and what it is itself a copy of', () => {
    const own = {
      ...{ projectCode: 'NORTH', projectName: 'North', eps: ['LIVE'], strategicPriority: 7 },
      ...{ sourceXer: { PROJECT: [] }, reflectionOf: { dbId: 'first', code: 'N', createdAt: '' } },
    };
    const filed = { eps: ['WHATIF'], strategicPriority: 900, sourceXer: { PROJECT: [], TASK: [] } };
    const copied = { ...plan, ...own };
    const moved = merge(copied, { copy: (copy) => ({ ...copy, ...filed }) });
    expect(moved.schedule).toMatchObject(own);
    // toMatchObject lets nested objects have further keys, so only this exact comparison would
    // notice the copy's TASK table.
    expect(moved.schedule.sourceXer).toEqual({ PROJECT: [] });
    expect(moved.report.othersChanged).toBe(0);
    // A source that is filed nowhere does not take over the place of its copy.
    expect(merge(plan, { copy: (copy) => ({ ...copy, ...filed }) }).schedule).not.toHaveProperty('eps');
  });

  test('what the other side has deleted takes its links and work along, and what one has just begun to use stays', () => {
    const [first, second] = plan.activities;
    // No activity uses this node in the copied state. The copy deletes it while the source's new
    // activity begins to use it, so it must come back.
    const node = recordOf.wbs('w');
    const { schedule } = merge(
      { ...plan, wbs: [node], activities: [first, second] },
      {
        source: (source) => ({
          ...source,
          activities: [first, { ...recordOf.activities('new'), wbsId: 'w', code: 'C' }],
          relationships: [],
          resources: [],
        }),
        copy: (copy) => ({
          ...copy,
          activities: [first, second, { ...recordOf.activities('own'), code: 'C' }],
          wbs: [],
          relationships: [...copy.relationships, { ...recordOf.relationships('r'), successorId: 'own' }],
          assignments: [exampleAssignment('A', 'crew'), exampleAssignment('B', 'crew')],
        }),
      },
    );
    // B is gone because the source deleted it. Both new activities are called C; the source's
    // keeps the ID and the copy's gets the next free one, C-0010.
    expect(schedule.activities.map(({ id, code }) => `${id} ${code}`).sort()).toEqual([
      'id-A A',
      'new C',
      'own C-0010',
    ]);
    // The lag of 1 is the length of the link's id 'r'. The link follows its activity by id, so the
    // new code does no harm to it.
    expect(linkTexts(schedule)).toEqual(['A SS+1 C-0010']);
    // The work on B went with B. The resource deleted in the source returns for the work on A, and
    // the WBS node for the activity 'new'.
    expect([schedule.assignments, schedule.resources, schedule.wbs].map((list) => list.length)).toEqual([1, 1, 1]);
  });
});

// The two links have different ids and lags but join the same activities with the same type, which
// is what makes them one. The copy's lag of 8 stays, and the FS link between the same activities
// is untouched.
test('a link that both have drawn is one', () => {
  const drawn = (id: string, lagHours: number) => (schedule: Schedule) => {
    const link = { ...recordOf.relationships(id), successorId: 'id-B', type: 'FF', lagHours } as const;
    return { ...schedule, relationships: [...schedule.relationships, link] };
  };
  const { schedule } = merge(plan, { source: drawn('source', 0), copy: drawn('copy', 8) });
  expect(linkTexts(schedule)).toEqual(['A FS B', 'A FF+8 B']);
});

test('a baseline that both have taken anew says of each activity what the one in force says, whatever its ID is by now', () => {
  const { schedule: planned, baseline } = createBaseline(plan, 'Plan');
  // Sets the dates and codes first and then refreshes the baseline under its old id, so both sides
  // hold different contents of the same baseline.
  const taken =
    (finish: readonly number[], prefix = '') =>
    (schedule: Schedule) => {
      const activities = schedule.activities.map((activity, place) => {
        return { ...activity, code: prefix + activity.code, start: 1, finish: finish[place] };
      });
      return refreshBaseline({ ...schedule, activities }, baseline.id);
    };
  const copied = taken([5, 5])(assignBaseline(planned, baseline.id));
  // From a finish of 5 for both, only the copy moves A to 6 and only the source moves B to 7. The
  // source has also put N before the codes, so the copy's dates must be found again under the new
  // IDs.
  const { schedule } = merge(copied, { source: taken([5, 7], 'N'), copy: taken([6, 5]) });
  const [stored] = schedule.baselines!;
  expect(schedule.activities.map((one) => [one.code, one.baselineFinish, agreedOn(stored, one)?.finish])).toEqual([
    ['NA', 6, 6],
    ['NB', 7, 7],
  ]);
  expect(leftOver(stored, schedule.activities)).toEqual([]);
});

test('a reflection of an earlier build brings what the question names, with the codes and records of that', () => {
  const source = { ...filled(plan, 'old'), codeTypes: [{ name: 'Area', values: [{ value: 'N' }] }] };
  const copy = makeReflection({ ...plan, eps: ['WHATIF'], dataDate: 5 }, { dbId: 'db' });
  const [first] = copy.activities;
  const changed: Schedule = {
    ...copy,
    activities: [{ ...first, codes: { Area: 'S', Phase: '1' } }],
    relationships: [],
    codeTypes: [recordOf.codeTypes('Unused'), { name: 'Phase', values: [{ value: '1' }, { value: '2' }] }],
    roles: [recordOf.roles('mason'), recordOf.roles('smith')],
    assignments: [{ ...exampleAssignment('A', 'crew'), roleId: 'mason' }],
  };
  // Null says that the copied state is unknown. The parts that withToldParts names then come from
  // the reflection whole, and no conflicts can be counted.
  const { schedule, conflicts } = resultOf(mergeReflectionInSteps(source, changed, null));
  expect(conflicts).toBeNull();
  expect(schedule).toMatchObject({
    ...{ activities: changed.activities, relationships: [], assignments: changed.assignments },
    ...{ baselines: source.baselines, registers: source.registers, dataDate: source.dataDate },
  });
  // Neither the place nor the data date of 5 is among those parts, so the source's stay.
  expect(schedule).not.toHaveProperty('eps');
  // Phase comes along with the one value in use, while Unused and the value 2 stay behind.
  expect(schedule.codeTypes).toEqual([...source.codeTypes, { name: 'Phase', values: [{ value: '1' }] }]);
  // The assignment names mason, so that role is fetched from the copy; nothing refers to smith.
  expect(schedule.roles!.map(({ id }) => id)).toEqual(['old', 'mason']);
});

// Only endings made of digits, or none at all, count as earlier copies, so EX-RAIL and EX-R-R do
// not. EX-R itself counts as 1 and leads to EX-R2. With EX-R2 alone the next is EX-R3, although
// EX-R is free.
test.each([
  [[], 'EX-R'],
  [['EX', 'EX-RAIL', 'EX-R-R'], 'EX-R'],
  [['EX-R'], 'EX-R2'],
  [['EX-R2', 'ALT'], 'EX-R3'],
])('beside %j, the next copy is %s', (codes, code) => {
  expect(makeReflection(plan, { dbId: 'db' }, codes).projectCode).toBe(code);
});
