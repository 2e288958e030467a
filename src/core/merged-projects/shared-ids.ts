import { entryOf, rekeyed } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import type { Steps } from '../../basics/steps';
import { compareText } from '../../basics/texts';
import { bookedTo } from '../schedule/cost-accounts';
import { counterparts, type NameOf, type Rename, sameElements } from '../schedule/counterparts';
import { byId } from '../schedule/lookups';
import { registerKinds, registerRowName } from '../schedule/registers';
import { sameWork } from '../schedule/same-work';
import type { Agreement, RegisterKind, RegisterRow, Schedule } from '../schedule/schedule';
import { type IdentifiedList, identifiedLists } from '../schedule/shared-lists';
import { fileTablesOf } from '../schedule/xer-source';
import { withPartIds } from './period-ids';
import { type Renames, recordNames, repointed } from './repointed';
import { type Identified, withReferences } from './shared-records';

/*
 * A copy of a project has the ids of that until one of the two is updated, which then has those of the newer file.
 */

/** A project, a copy of it, and what the project was like when that was made. */
export interface CopyStates {
  source: Schedule;
  copy: Schedule;
  copied: Schedule;
}

/** The side that was updated last, and the other one; null for a side that has the ids of the copied state. */
export function updatedSides({ source, copy, copied }: CopyStates): {
  last: Schedule | null;
  earlier: Schedule | null;
} {
  const sides = [source, copy].filter((side) => side.updatedAt !== copied.updatedAt || !shareIds(side, copied));
  const [last = null, earlier = null] = sides.toSorted((one, other) => compareText(timeOf(other), timeOf(one)));
  return { last, earlier };
}

const timeOf = ({ updatedAt = '' }: Schedule) => updatedAt;

/** All three with the ids of the side that was updated last, and this side, whose file has them too. */
export function* withSharedIdsInSteps(states: CopyStates): Steps<CopyStates & { updated: Schedule }> {
  const { source, copy, copied } = states;
  const { last, earlier } = updatedSides(states);
  if (!last) return { ...states, updated: source };
  const other = last === copy ? source : copy;
  // The copied state has come with the file of the side without an update.
  const [was, now] = earlier
    ? (yield* withIdsOfInSteps(last, [other, ...(yield* withIdsOfInSteps(other, [copied]))])).reverse()
    : yield* withIdsOfInSteps(last, [{ ...copied, ...fileTablesOf(other) }, other]);
  return { ...(last === copy ? { source: now, copy } : { source, copy: now }), copied: was, updated: last };
}

/** Earlier builds have kept no times. P6 deals out new ids for each copy of a project. */
function shareIds(one: Schedule, other: Schedule): boolean {
  const ids = byId(other.activities);
  const common = one.activities.filter(({ id }) => ids.has(id)).length;
  return common * 2 >= Math.min(one.activities.length, ids.size);
}

/** States that share their ids, with those that the same records have in an updated project. */
export function* withIdsOfInSteps(updated: Schedule, states: readonly Schedule[]): Steps<Schedule[]> {
  const all = states.reduce(withRecordsOf);
  const activities = new Map(Array.from(counterparts(all, updated), ([id, same]) => [id, same.id]));
  yield 0.2;
  const lists = identifiedLists.map((list) => {
    const nameOf = recordNames[list] as NameOf<Identified>;
    return [list, renameIn<Identified>(all[list], updated[list], nameOf)];
  });
  const to: Renames = {
    ...Object.fromEntries(lists),
    activities: renameTo(updated.activities, activities),
    wbs: renameTo(updated.wbs, sameElements(all, updated)),
  };
  const named: Schedule[] = [];
  for (const state of states) {
    named.push(withNewNames(state, to));
    yield 0.4;
  }
  const withNewParts = partRenamer(named.reduce(withRecordsOf), updated);
  const renamed: Schedule[] = [];
  for (const state of named) {
    yield 0.8;
    renamed.push(withNewParts(state));
  }
  return renamed;
}

/** A state into which a file has brought what was added to a project, with the ids that this has there. */
export function withIdsOfAdded(state: Schedule, project: Schedule): Schedule {
  const added = Array.from(counterparts(state, project), ([id, same]) => [id, same.id] as const).filter(
    ([id, own]) => !byId(project.activities).has(id) && !byId(state.activities).has(own),
  );
  if (added.length === 0) return state;
  const ids = new Map(added);
  const same: Rename = (id) => id ?? undefined;
  const others = Object.fromEntries(['wbs', ...identifiedLists].map((list) => [list, same]));
  return withNewNames(state, { ...others, activities: (id) => ids.get(id ?? '') ?? same(id) } as Renames);
}

/** A state with all records that another one has: what was added there may have come into the updated project as a file. */
function withRecordsOf(state: Schedule, other: Schedule): Schedule {
  const ownLists = ['activities', 'wbs', 'relationships', 'assignments', 'budgetChanges', 'funding'] as const;
  const kinds = Object.keys({ ...state.registers, ...other.registers }) as RegisterKind[];
  const registers = kinds.map((kind) => [kind, united(state.registers?.[kind], other.registers?.[kind])]);
  const whole = withMissing(state, other, [...ownLists, ...identifiedLists]);
  return { ...whole, registers: Object.fromEntries(registers) };
}

/** A state with the records of some lists that only another one has. */
export function withMissing(
  state: Schedule,
  other: Schedule,
  lists: readonly (
    | 'activities'
    | 'wbs'
    | 'relationships'
    | 'assignments'
    | 'budgetChanges'
    | 'funding'
    | IdentifiedList
  )[],
): Schedule {
  const whole = lists.map((list) => [list, united<Identified>(state[list], other[list])]);
  return { ...state, ...Object.fromEntries(whole) };
}

function united<Item extends Identified>(own: readonly Item[] = [], others: readonly Item[] = []): readonly Item[] {
  const missing = others.filter(({ id }) => !byId(own).has(id));
  return missing.length > 0 ? [...own, ...missing] : own;
}

/** Gives the ids that records get. What the other list lacks keeps its own, unless that is another's there. */
export function renameTo(records: readonly Identified[] = [], same: ReadonlyMap<string, string | undefined>): Rename {
  const used = new Set(records.map(({ id }) => id));
  const ids = new Map(same);
  return (id) => (id ? entryOf(ids, id, () => freeId(id, used)) : undefined);
}

/** The same for records that are known by a name. */
function renameIn<Item extends Identified>(before: Item[] = [], after: Item[] = [], nameOf: NameOf<Item>): Rename {
  const worksIn = (list: Item[]) => list.map((one) => ({ name: nameOf(one, list) ?? '', numbers: [one.id] }));
  const { places } = sameWork(worksIn(before), worksIn(after));
  const same = before.flatMap(({ id }, place) => (places[place] < 0 ? [] : [[id, after[places[place]].id] as const]));
  return renameTo(after, new Map(same));
}

/** A state with the new ids of all that goes by a name, wherever it says something of that. */
export function withNewNames(state: Schedule, to: Renames): Schedule {
  const referring = <Item extends object>(list: keyof Schedule, record: Item): Item =>
    withReferences(list, record, (target, id) => to[target](id)!);
  const moved = <Item extends Identified>(list: keyof Renames, records: readonly Item[] = []): Item[] =>
    records.map((record) => referring(list, { ...record, id: to[list](record.id)! }));
  const ofActivities = <Value>(record: Record<string, Value>) => rekeyed(record, to.activities);
  const agreed = <Agreed extends Agreement>(one: Agreed): Agreed => ({ ...one, ids: ofActivities(one.ids) });
  const { baselines, baselineInfo, periods } = state;
  const lists = identifiedLists.filter((list) => state[list]);
  return {
    ...repointed(state, to),
    ...Object.fromEntries(lists.map((list) => [list, moved<Identified>(list, state[list])])),
    activities: moved('activities', state.activities).map((one) => ({ ...one, wbsId: to.wbs(one.wbsId) ?? null })),
    wbs: moved('wbs', state.wbs).map((node) => ({ ...node, parentId: to.wbs(node.parentId) ?? null })),
    relationships: state.relationships.map((link) => ({
      ...link,
      predecessorId: to.activities(link.predecessorId)!,
      successorId: to.activities(link.successorId)!,
    })),
    assignments: state.assignments.map((one) => ({
      ...referring('assignments', one),
      activityId: to.activities(one.activityId)!,
    })),
    defaultCalendarId: to.calendars(state.defaultCalendarId) ?? null,
    ...(baselines && { baselines: baselines.map(agreed) }),
    ...(baselineInfo?.leftOver && { baselineInfo: { ...baselineInfo, leftOver: agreed(baselineInfo.leftOver) } }),
    ...(periods && { periods: periods.map((period) => ({ ...period, actuals: ofActivities(period.actuals) })) }),
  };
}

/** Gives states new ids for the records that are known by what they belong to: links, work, registers, steps and the like. */
function partRenamer(before: Schedule, after: Schedule): (state: Schedule) => Schedule {
  const links = renameIn(before.relationships, after.relationships, (link) =>
    [link.predecessorId, link.successorId, link.type].join(),
  );
  const work = renameIn(before.assignments, after.assignments, (one) =>
    [one.activityId, one.resourceId, one.roleId].join(),
  );
  const changes = renameIn(before.budgetChanges, after.budgetChanges, (one) =>
    [one.wbsId, one.date, one.reason].join(),
  );
  const funding = renameIn(before.funding, after.funding, (one) => [one.wbsId, one.sourceId].join());
  const rows = new Map(
    (Object.keys(registerKinds) as RegisterKind[]).map((kind): [string, Rename] => {
      const nameOf = (row: RegisterRow) => [row.activityId, registerRowName(kind, row)].join();
      return [kind, renameIn(before.registers?.[kind], after.registers?.[kind], nameOf)];
    }),
  );
  const expenses = rows.get('expenses')!;
  const steps = partsOf(before.activities, after.activities, ({ steps }) => steps);
  const milestones = partsOf(before.wbs, after.wbs, (node) => node.milestones);
  return (state) => {
    const { budgetChanges, registers, periods } = state;
    return {
      ...state,
      activities: state.activities.map((one) => (one.steps ? { ...one, steps: steps(one) } : one)),
      wbs: state.wbs.map((node) => (node.milestones ? { ...node, milestones: milestones(node) } : node)),
      relationships: withNewIds(state.relationships, links),
      assignments: withNewIds(state.assignments, work),
      ...(budgetChanges && { budgetChanges: withNewIds(budgetChanges, changes) }),
      ...(state.funding && { funding: withNewIds(state.funding, funding) }),
      ...(registers && {
        registers: Object.fromEntries(
          Object.entries(registers).map(([kind, list]) => {
            const named = withNewIds(list, rows.get(kind)!);
            return [kind, named.map((row) => (row.costAccountId ? bookedTo(state, row, row.costAccountId) : row))];
          }),
        ),
      }),
      ...(periods && {
        periods: periods.map((period) => ({
          ...period,
          actuals: Object.fromEntries(
            Object.entries(period.actuals).map(([id, then]) => [id, withPartIds(then, work, expenses)]),
          ),
        })),
      }),
    };
  };
}

function withNewIds<Item extends Identified>(records: readonly Item[], rename: Rename): Item[] {
  return records.map((record) => ({ ...record, id: rename(record.id)! }));
}

/** Gives what a record lists in its turn under new ids. */
function partsOf<Owner extends Identified, Part extends Identified & { name: string }>(
  before: readonly Owner[],
  after: readonly Owner[],
  listOf: (owner: Owner) => Part[] | undefined,
): (owner: Owner) => Part[] {
  const renames = new Map<string, Rename>();
  const listIn = (owners: readonly Owner[], id: string) => {
    const owner = byId(owners).get(id);
    return owner && listOf(owner);
  };
  return (owner) => {
    const rename = entryOf(renames, owner.id, () =>
      renameIn(listIn(before, owner.id), listIn(after, owner.id), ({ name }) => name),
    );
    return withNewIds(listOf(owner) ?? [], rename);
  };
}
