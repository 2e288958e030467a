import { entryOf } from '../schedule/grouped-by';
import { byId } from '../schedule/lookups';
import { sameJson } from '../schedule/same-items';
import type { CodeType, ProjectMember, Schedule } from '../schedule/schedule';
import { localId, memberId, memberKeyOf } from './members';

/*
 * Calendars, resources and the like are shared by the projects that are open as one. Their ids come from the databases
 * behind the files, so two projects may use one id for different records. Then both are kept: while the projects are
 * together, the id of the later one has its member key in front. Where a project needs the record of another one that
 * its own stands in the way of, it receives a copy, "<id>@<Project ID>".
 */

/** Lists of records with ids, each after those that its records refer to. */
const identifiedLists = [
  'calendars',
  'shifts',
  'curves',
  'roles',
  'resources',
  'costAccounts',
  'obs',
  'fundingSources',
] as const;

/** Lists that go by name. */
const namedLists = ['codeTypes', 'udfDefs', 'stepTemplates', 'notebookTopics'] as const;

type IdentifiedList = (typeof identifiedLists)[number];
type NamedList = (typeof namedLists)[number];

/** What projects that are opened as one have in common. */
export const mergedListFields: readonly (IdentifiedList | NamedList)[] = [...identifiedLists, ...namedLists];

/** The fields in which records name shared ones. */
const references: Partial<Record<keyof Schedule, Readonly<Record<string, IdentifiedList>>>> = {
  activities: { calendarId: 'calendars' },
  assignments: { resourceId: 'resources', roleId: 'roles', curveId: 'curves', costAccountId: 'costAccounts' },
  wbs: { obsId: 'obs' },
  resources: { calendarId: 'calendars', shiftId: 'shifts', roleIds: 'roles' },
  costAccounts: { parentId: 'costAccounts' },
  obs: { parentId: 'obs' },
  fundingSources: { parentId: 'fundingSources' },
};

/** Gives the id that a shared record has on the other side. */
export type Translate = (list: IdentifiedList, id: string) => string;

/** A record that names shared records by their ids on the other side; the very same one when they are equal. */
export function withReferences<Item extends object>(list: keyof Schedule, record: Item, translate: Translate): Item {
  let changed = record;
  for (const [field, target] of Object.entries(references[list] ?? {})) {
    const old: unknown = record[field as keyof Item];
    if (!old) continue;
    const next = Array.isArray(old) ? old.map((id) => translate(target, id)) : translate(target, String(old));
    if (!sameJson(old, next)) changed = { ...changed, [field]: next };
  }
  return changed;
}

interface Identified {
  id: string;
}

/** The shared records of several projects in common lists, and for each project the ids that its own have there. */
export function combineRecords(members: readonly ProjectMember[]): {
  lists: Partial<Schedule>;
  translators: Translate[];
} {
  const newIds = members.map(() => new Map<string, string>());
  const translators = newIds.map(
    (ids): Translate =>
      (list, id) =>
        ids.get(`${list} ${id}`) ?? id,
  );
  const lists: Record<string, unknown> = {};
  for (const list of identifiedLists) {
    const combined = new Map<string, Identified>();
    const add = (m: number, record: Identified, twinId = record.id) => {
      const own = withReferences(list, record, translators[m]);
      const twin = combined.get(twinId);
      const isSame = twin !== undefined && sameJson({ ...twin, id: '' }, { ...own, id: '' });
      const id = isSame ? twinId : combined.has(own.id) ? memberId(members[m].key, own.id) : own.id;
      if (!isSame) combined.set(id, id === own.id ? own : { ...own, id });
      newIds[m].set(`${list} ${record.id}`, id);
    };
    const copies: [m: number, record: Identified, original: string][] = [];
    members.forEach(({ rest }, m) => {
      for (const record of rest[list] ?? []) {
        const [, id, code] = /^(.*)@([^@]*)$/.exec(record.id) ?? [];
        const owner = members.findIndex((member) => member.code === code);
        if (owner < 0 || owner === m) add(m, record);
        else copies.push([m, record, translators[owner](list, id)]);
      }
    });
    // By now the originals have their ids, those of later projects too.
    for (const [m, record, original] of copies) add(m, record, original);
    if (combined.size > 0) lists[list] = [...combined.values()];
  }
  for (const list of namedLists) {
    const combined = combineByName(members.map(({ rest }) => rest[list] ?? []));
    if (combined.length > 0) lists[list] = combined;
  }
  return { lists, translators };
}

/** The shared records as one project keeps them, once the rest of the project has been translated. */
export class MemberRecords {
  private readonly merged: Schedule;
  private readonly member: ProjectMember;
  private readonly members: readonly ProjectMember[];
  /** Records of other projects that this one refers to and that need an id of their own here. */
  private readonly copied = new Map<IdentifiedList, Set<string>>();

  constructor(merged: Schedule, members: readonly ProjectMember[], member: ProjectMember) {
    this.merged = merged;
    this.members = members;
    this.member = member;
  }

  readonly translate: Translate = (list, id) => {
    const owner = this.ownerInTheWay(list, id);
    if (!owner) return localId(this.member.key, id);
    entryOf(this.copied, list, () => new Set()).add(id);
    return `${localId(owner.key, id)}@${owner.code}`;
  };

  lists(): Partial<Schedule> {
    const lists: Record<string, unknown> = {};
    // Records that refer to others come first, so that it is known what has to be copied.
    for (const list of identifiedLists.toReversed()) {
      const records: readonly Identified[] | undefined = this.merged[list];
      if (!records) continue;
      const localised = (record: Identified): Identified => {
        const own = withReferences(list, record, this.translate);
        const id = this.translate(list, record.id);
        return id === own.id ? own : { ...own, id };
      };
      const own = records.filter(({ id }) => !this.ownerInTheWay(list, id)).map(localised);
      for (const id of this.copied.get(list) ?? []) {
        const record = byId(records).get(id);
        if (record) own.push(localised(record));
      }
      lists[list] = own;
    }
    for (const list of namedLists) {
      const records = this.merged[list];
      if (records) lists[list] = this.ownByName(list, records);
    }
    return lists;
  }

  /** The other project that a record belongs to, when this one has another record under the same id; else null. */
  private ownerInTheWay(list: IdentifiedList, id: string): ProjectMember | null {
    const key = memberKeyOf(id);
    const owner = this.members.find((member) => member.key === key);
    if (owner) return owner === this.member ? null : owner;
    const records: readonly Identified[] = this.merged[list] ?? [];
    if (!byId(records).has(memberId(this.member.key, id))) return null;
    return this.members.find(({ rest }) => rest[list]?.some((record) => record.id === id)) ?? null;
  }

  /** What was not edited while the projects were together is given back as each project had it. */
  private ownByName(list: NamedList, records: readonly NamedRecord[]): NamedRecord[] {
    const before = combineByName(this.members.map(({ rest }) => rest[list] ?? []));
    const unedited = new Map(before.map((record) => [nameOf(record), record]));
    const own = new Map((this.member.rest[list] ?? []).map((record: NamedRecord) => [nameOf(record), record]));
    return records.map((record) => {
      const mine = own.get(nameOf(record));
      return mine && sameJson(record, unedited.get(nameOf(record))) ? united(mine, record) : record;
    });
  }
}

type NamedRecord = string | { name: string; values?: CodeType['values'] };

function nameOf(record: NamedRecord): string {
  return typeof record === 'string' ? record : record.name;
}

function combineByName(lists: readonly (readonly NamedRecord[])[]): NamedRecord[] {
  const combined = new Map<string, NamedRecord>();
  for (const record of lists.flat()) {
    const known = combined.get(nameOf(record));
    combined.set(nameOf(record), known === undefined ? record : united(known, record));
  }
  return [...combined.values()];
}

/** A record with the values that only its namesake has; only code types have values. */
function united(record: NamedRecord, namesake: NamedRecord): NamedRecord {
  if (typeof record === 'string' || typeof namesake === 'string' || !record.values) return record;
  const known = new Set(record.values.map(({ value }) => value));
  const missing = (namesake.values ?? []).filter(({ value }) => !known.has(value));
  return missing.length === 0 ? record : { ...record, values: [...record.values, ...missing] };
}
