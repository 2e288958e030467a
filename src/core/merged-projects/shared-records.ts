import { sameJson } from '../../basics/unchanged';
import type { CodeType, Schedule } from '../schedule/schedule';
import type { IdentifiedList } from '../schedule/shared-lists';

/*
 * Calendars, resources and the like are shared by the projects that are open as one. Their ids come from the databases
 * behind the files, so two projects may use one id for different records. Then both are kept: while the projects are
 * together, the id of the later one has its member key in front. Where a project needs the record of another one that
 * its own stands in the way of, it receives a copy, "<id>@<Project ID>".
 */

/** The fields in which records name shared ones. */
const references: Partial<Record<keyof Schedule, Readonly<Record<string, IdentifiedList>>>> = {
  activities: { calendarId: 'calendars' },
  assignments: { resourceId: 'resources', roleId: 'roles', curveId: 'curves', costAccountId: 'costAccounts' },
  registers: { costAccountId: 'costAccounts' },
  wbs: { obsId: 'obs' },
  resources: { calendarId: 'calendars', shiftId: 'shifts', roleIds: 'roles' },
  costAccounts: { parentId: 'costAccounts' },
  obs: { parentId: 'obs' },
  fundingSources: { parentId: 'fundingSources' },
};

const fieldsOf = new Map(Object.entries(references).map(([list, fields]) => [list, Object.entries(fields)]));

/** Gives the id that a shared record has on the other side. */
export type Translate = (list: IdentifiedList, id: string) => string;

/** A record that names shared records by their ids on the other side; the very same one when they are equal. */
export function withReferences<Item extends object>(list: keyof Schedule, record: Item, translate: Translate): Item {
  let changed = record;
  for (const [field, target] of fieldsOf.get(list) ?? []) {
    const old: unknown = record[field as keyof Item];
    if (!old) continue;
    const next = Array.isArray(old) ? old.map((id) => translate(target, id)) : translate(target, String(old));
    if (!sameJson(old, next)) changed = { ...changed, [field]: next };
  }
  return changed;
}

/** The lists in which something names shared records. */
export const referringLists = Object.keys(references) as readonly (keyof Schedule)[];

/** A record of a list that goes by id. */
export interface Identified {
  id: string;
}

/** A record of a list that goes by name. */
export type NamedRecord =
  string | (Pick<CodeType, 'name' | 'formerNames' | 'nameInFile'> & Partial<Pick<CodeType, 'values'>>);

export function nameOf(record: NamedRecord): string {
  return typeof record === 'string' ? record : record.name;
}

export function combineByName(lists: readonly (readonly NamedRecord[])[]): NamedRecord[] {
  const combined = new Map<string, NamedRecord>();
  for (const record of lists.flat()) {
    const known = combined.get(nameOf(record));
    combined.set(nameOf(record), known === undefined ? record : united(known, record));
  }
  return [...combined.values()];
}

/** A record with the former names and the values that only its namesake has; only code types have values. */
function united(record: NamedRecord, namesake: NamedRecord): NamedRecord {
  if (typeof record === 'string' || typeof namesake === 'string') return record;
  const { formerNames = [], values = [] } = record;
  const known = new Set(values.map(({ value }) => value));
  const names = (namesake.formerNames ?? []).filter((name) => !formerNames.includes(name));
  const missing = (record.values && namesake.values?.filter(({ value }) => !known.has(value))) ?? [];
  if (names.length === 0 && missing.length === 0) return record;
  return {
    ...record,
    ...(names.length > 0 && { formerNames: [...formerNames, ...names] }),
    ...(missing.length > 0 && { values: [...values, ...missing] }),
  };
}
