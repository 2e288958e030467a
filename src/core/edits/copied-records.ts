import { entryOf } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { sameJson } from '../../basics/unchanged';
import type { WorkCalendar } from '../calendar/calendar';
import { allCurves } from '../cost/curves';
import { firstRecordId } from '../merged-projects/same-resource';
import { type Translate, withReferences } from '../merged-projects/shared-records';
import type { Activity } from '../schedule/activity';
import { costAccountPath } from '../schedule/cost-accounts';
import { byId, defaultCalendar, isFromMsProject } from '../schedule/lookups';
import { ownProject } from '../schedule/own-project';
import type { Assignment, Resource } from '../schedule/resources';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { type Namings, namesakeFinder } from './namesakes';
import { isGivenCode, withFreeCode } from './resources';

/** The lists of what work needs, which comes along with its copies. */
export const recordLists = ['calendars', 'shifts', 'curves', 'roles', 'resources', 'costAccounts'] as const;

type RecordList = (typeof recordLists)[number];

export interface CopiedRecords extends Required<Pick<Schedule, RecordList>> {
  /** The codes of the resources are initials, which strangers share. */
  hasInitials?: boolean | undefined;
}

/** Work that names such records. */
interface Work {
  activities: Activity[];
  assignments: Assignment[];
  expenses: RegisterRow[];
}

/** What some work of a project needs, with all that this names in turn. */
export function recordsFor(schedule: Schedule, work: Work): CopiedRecords {
  const all = recordsOf(schedule);
  const needed = new Set<string>();
  const need = ((list: RecordList, id) => {
    const key = `${list} ${id}`;
    const record = needed.has(key) ? undefined : byId<Named>(all[list]).get(id);
    needed.add(key);
    if (record) withReferences(list, record, need);
    return id;
  }) as Translate;
  withNewIds(work, need);
  const lists = recordLists.map((list) => [list, all[list].filter(({ id }) => needed.has(`${list} ${id}`))]);
  return { ...all, ...Object.fromEntries(lists), hasInitials: hasInitials(schedule, work) };
}

/** What the work of a project may need. */
export function recordsOf(schedule: Schedule): CopiedRecords {
  const lists = recordLists.map((list) => [list, schedule[list] ?? []]);
  return Object.fromEntries(lists);
}

/** Whether the resources of some work go by initials, as those of Microsoft Project do. */
function hasInitials(schedule: Schedule, { activities }: Work): boolean {
  return activities.some((activity) => isFromMsProject(ownProject(schedule, activity)));
}

/** A copy with what it needs as its own project has that now; what has been deleted there is as it was. */
export function withRecordsAsNow<Copy extends CopiedRecords>(schedule: Schedule, copied: Copy): Copy {
  const present = recordsOf(schedule);
  const lists = recordLists.map((list) => {
    const now = byId<Named>(present[list]);
    return [list, copied[list].map((record) => now.get(record.id) ?? record)];
  });
  return { ...copied, ...Object.fromEntries(lists) };
}

/**
 * Copied work in the ids of another project, with the lists of that project to which something was added. Whatever the work
 * needs is the namesake that is there, or else comes along, with all that it names in turn.
 */
export function withCopiedRecords(
  schedule: Schedule,
  copied: CopiedRecords,
  work: Work,
): Work & { added: Partial<Schedule> } {
  const present = recordsOf(schedule);
  // Projects that are open together may each have a record of the one who is meant.
  const resources = present.resources.filter(({ id }) => firstRecordId(schedule, id) === id);
  const naming = namingsOf({ ...present, resources, hasInitials: hasInitials(schedule, work) });
  const find = namesakeFinder(namingsOf(copied), naming);
  const added: Partial<Record<RecordList, Named[]>> = {};
  const newIds = new Map<string, string>();
  // Work names no records in other lists, nor do those that it names.
  const newId = ((list: RecordList, id) =>
    entryOf(newIds, `${list} ${id}`, () => find(list, id) ?? bring(list, id))) as Translate;

  function bring(list: RecordList, id: string): string {
    const source = byId<Named>(copied[list]).get(id);
    if (!source) return id;
    const [isCalendar, isResource] = [list === 'calendars', list === 'resources'];
    const sameId = byId<Named>(present[list]).get(id);
    // He came with an earlier copy, though others are called alike.
    if (isResource && sameId?.name === source.name) return id;
    const ownId = sameId ? makeId(list) : id;
    // Accounts that lie below each other by mistake would be looked for without end.
    newIds.set(`${list} ${id}`, ownId);
    const needed = withReferences(list, { ...source, id: ownId }, newId);
    const records = added[list] ?? present[list];
    const record = isCalendar ? withFreeName(needed, records) : needed;
    const same = isCalendar ? records.filter((one) => one.name === record.name && hasSameWeek(one, record)) : [];
    if (same.length > 0) return (same.find((one) => one.id === id) ?? same[0]).id;
    // A project without calendars works on the standard one, which stays its default.
    const before = isCalendar && records.length === 0 ? [defaultCalendar(schedule)] : records;
    added[list] = [...before, isResource ? withFreeCode(record as Resource, records as Resource[]) : record];
    return ownId;
  }

  return { ...withNewIds(work, newId), added: added as Partial<Schedule> };
}

function withNewIds({ activities, assignments, expenses }: Work, newId: Translate): Work {
  return {
    activities: activities.map((one) => withReferences('activities', one, newId)),
    assignments: assignments.map((one) => withReferences('assignments', one, newId)),
    expenses: expenses.map((one) => withReferences('registers', one, newId)),
  };
}

interface Named {
  id: string;
  name: string;
}

/** What planners call the records. A calendar goes by its week, too. */
function namingsOf(records: CopiedRecords): Namings<RecordList> {
  const { shifts, roles, resources, costAccounts, hasInitials } = records;
  return {
    calendars: [],
    shifts: shifts.map(({ id, name }) => ({ id, name })),
    curves: allCurves(records).map(({ id, name }) => ({ id, name })),
    roles: roles.map(({ id, code, name }) => ({ id, code, name })),
    resources: resources.map(({ id, code, name }) =>
      hasInitials || isGivenCode(code) ? { id, name } : { id, code, name },
    ),
    // Every branch of the accounts may have the same codes and names.
    costAccounts: costAccounts.map(({ id, parentId, name }) => {
      const code = costAccountPath(records, id);
      return { id, code, name: parentId ? `${code} ${name}` : name };
    }),
  };
}

/** Calendars of one week may have other holidays. */
const hasSameWeek = (one: Named, other: Named) => sameJson((one as WorkCalendar).week, (other as WorkCalendar).week);

/** Where another week has its name, a calendar goes by one with a number, under which it is found again the next time. */
function withFreeName(calendar: Named, calendars: readonly Named[]): Named {
  for (let number = 1; ; number++) {
    const name = number === 1 ? calendar.name : `${calendar.name} (${number})`;
    const namesakes = calendars.filter((one) => one.name === name);
    if (namesakes.length === 0 || namesakes.some((one) => hasSameWeek(one, calendar))) return { ...calendar, name };
  }
}
