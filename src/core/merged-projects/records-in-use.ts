import { entryOf } from '../../basics/grouping';
import { sameItems } from '../../basics/unchanged';
import type { Activity, Relationship } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { namedLists } from '../schedule/shared-lists';
import { ownNamedRecords } from './named-records';
import { combineByName, type Identified, type NamedRecord, referringLists, withReferences } from './shared-records';

/*
 * Of two states of a project, one may have done away with what the other has just begun to use.
 */

/**
 * A project with all that its records refer to: links and work of activities that are gone go too, and other records come
 * back from the states that still have them.
 */
export function withRecordsInUse(schedule: Schedule, states: readonly Schedule[]): Schedule {
  const activities = byId(schedule.activities);
  const { relationships, assignments } = schedule;
  const isWhole = (link: Relationship) => activities.has(link.predecessorId) && activities.has(link.successorId);
  const linked = {
    ...schedule,
    relationships: sameItems(relationships, relationships.filter(isWhole)),
    assignments: sameItems(
      assignments,
      assignments.filter(({ activityId }) => activities.has(activityId)),
    ),
  };
  return states.reduce(withNamesInUse, { ...linked, ...missingRecords(linked, states) });
}

/** What records name beside the lists that projects share. */
const ownReferences: readonly (readonly [list: keyof Schedule, field: string, target: keyof Schedule])[] = [
  ['activities', 'wbsId', 'wbs'],
  ['wbs', 'parentId', 'wbs'],
  ['budgetChanges', 'wbsId', 'wbs'],
  ['spendingPlan', 'wbsId', 'wbs'],
  ['funding', 'wbsId', 'wbs'],
  ['funding', 'sourceId', 'fundingSources'],
];

function missingRecords(schedule: Schedule, states: readonly Schedule[]): Partial<Schedule> {
  const missing = new Map<keyof Schedule, Map<string, Identified>>();
  const need = (list: keyof Schedule, id: string): string => {
    if (byId(recordsIn(schedule, list)).has(id) || missing.get(list)?.has(id)) return id;
    const record = states.map((state) => byId(recordsIn(state, list)).get(id)).find((found) => found !== undefined);
    if (!record) return id;
    entryOf(missing, list, () => new Map()).set(id, record);
    visit(list, record);
    return id;
  };
  const visit = (list: keyof Schedule, record: Identified) => {
    withReferences(list, record, need);
    for (const [from, field, target] of ownReferences) {
      const id = from === list && record[field as keyof Identified];
      if (id) need(target, id);
    }
  };
  for (const list of new Set([...referringLists, ...ownReferences.map(([from]) => from)])) {
    for (const record of recordsIn(schedule, list)) visit(list, record);
  }
  if (schedule.defaultCalendarId) need('calendars', schedule.defaultCalendarId);
  return Object.fromEntries(
    [...missing].map(([list, records]) => [list, [...recordsIn(schedule, list), ...records.values()]]),
  );
}

function recordsIn(schedule: Schedule, list: keyof Schedule): Identified[] {
  const records = schedule[list] ?? [];
  // Registers are a list for each kind.
  return Array.isArray(records) ? (records as unknown as Identified[]) : Object.values(records).flat();
}

/** The project with the codes, fields and topics that it uses, as far as only the other state has them. */
function withNamesInUse(schedule: Schedule, state: Schedule): Schedule {
  const used = (
    list: (typeof namedLists)[number],
    theirs: readonly NamedRecord[],
    users: readonly Partial<Activity>[],
  ) => ownNamedRecords(list, { now: theirs, before: theirs, own: [] }, users);
  const lists = [
    ...namedLists.map((list) => [list, used(list, state[list] ?? [], schedule.activities)] as const),
    ['resourceCodeTypes', used('codeTypes', state.resourceCodeTypes ?? [], schedule.resources as never)] as const,
  ];
  const united = lists
    .filter(([, records]) => records.length > 0)
    .map(([list, records]) => [list, combineByName([(schedule[list] ?? []) as NamedRecord[], records])]);
  return { ...schedule, ...Object.fromEntries(united) };
}
