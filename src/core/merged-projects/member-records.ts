import { entryOf, groupedBy } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { sameJson } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import { localId, memberKeyOf } from '../schedule/member-ids';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { type IdentifiedList, identifiedLists, namedLists } from '../schedule/shared-lists';
import { combineRecords } from './combine-records';
import { memberCode } from './members';
import { ownNamedRecords } from './named-records';
import { recordsOfResource } from './same-resource';
import { type Identified, type Translate, withReferences } from './shared-records';

/**
 * The shared records as one project keeps them, once the rest of the project has been translated: those that it had, those
 * that were added while the projects were together, and those of others that it refers to.
 */
export class MemberRecords {
  private readonly merged: Schedule;
  private readonly member: ProjectMember;
  private readonly members: readonly ProjectMember[];
  /** The common lists as they were when the projects were opened, and the ids that each project's own have there. */
  private readonly opened: ReturnType<typeof combineRecords>;
  /** What the project brought, by the ids that this has in the common lists. Two records may have become one there. */
  private readonly brought = new Map<IdentifiedList, ReadonlyMap<string, readonly Identified[]>>();
  /** The ids that all other records get here. */
  private readonly received = new Map<IdentifiedList, Map<string, string>>();
  private readonly used = new Map<IdentifiedList, Set<string>>();

  constructor(merged: Schedule, members: readonly ProjectMember[], member: ProjectMember) {
    this.merged = merged;
    this.members = members;
    this.member = member;
    this.opened = combineRecords(members);
  }

  /** The id that a record has here. One of another project comes along by being asked for. */
  readonly translate: Translate = (list, id) => {
    const own = this.broughtAs(list, id);
    if (own) return own[0].id;
    if (!byId(this.present(list)).has(id)) return localId(this.member.key, id);
    return entryOf(this.receivedOf(list), id, () => this.newId(list, id));
  };

  /** Whether the project keeps a record without referring to it again. */
  has(list: IdentifiedList, id: string): boolean {
    return this.broughtAs(list, id) !== undefined || this.receivedOf(list).has(id) || this.isAdded(list, id);
  }

  /** All lists, for a project with these activities. */
  lists(activities: readonly Activity[]): Partial<Schedule> {
    const lists: Record<string, unknown> = {};
    const { rest } = this.member;
    const keep = (list: keyof Schedule, records: readonly unknown[]) => {
      if (records.length > 0 || rest[list]) lists[list] = records;
    };
    // Records that refer to others come first, so that it is known what these refer to.
    for (const list of identifiedLists.toReversed()) keep(list, this.identified(list));
    for (const list of namedLists) {
      const [now = [], before = [], own = []] = [this.merged[list], this.opened.lists[list], rest[list]];
      keep(list, ownNamedRecords(list, { now, before, own }, activities));
    }
    return lists;
  }

  private identified(list: IdentifiedList): Identified[] {
    const records = this.present(list);
    const before = byId(this.atFirst(list));
    const localised = (record: Identified, id: string) => ({ ...withReferences(list, record, this.translate), id });
    const kept = new Map<string, readonly Identified[]>();
    // The project's own order, unless the planner has made another one.
    if (!isReordered(this.atFirst(list), records)) for (const id of this.ownOf(list).keys()) kept.set(id, none);
    for (const record of records) {
      const own = this.ownOf(list).get(record.id);
      if (own) {
        const isEdited = !sameJson(record, before.get(record.id));
        kept.set(record.id, isEdited ? own.map(({ id }) => localised(record, id)) : own);
      } else if (this.isAdded(list, record.id)) this.translate(list, record.id);
    }
    // A map also goes through what is added on the way, so this climbs to the top.
    for (const [id, ownId] of this.receivedOf(list)) kept.set(id, [localised(byId(records).get(id)!, ownId)]);
    return [...kept.values()].flat();
  }

  private present(list: IdentifiedList): readonly Identified[] {
    return this.merged[list] ?? none;
  }

  private atFirst(list: IdentifiedList): readonly Identified[] {
    return this.opened.lists[list] ?? none;
  }

  private isAdded(list: IdentifiedList, id: string): boolean {
    return !byId(this.atFirst(list)).has(id);
  }

  private ownOf(list: IdentifiedList): ReadonlyMap<string, readonly Identified[]> {
    return entryOf(this.brought, list, () => {
      const translate = this.opened.translators[this.members.indexOf(this.member)];
      const records: readonly Identified[] = this.member.rest[list] ?? none;
      return groupedBy(records, ({ id }) => translate(list, id));
    });
  }

  /** What the project brought as a record; of a resource, also where the record of another project is meant. */
  private broughtAs(list: IdentifiedList, id: string): readonly Identified[] | undefined {
    const brought = this.ownOf(list);
    if (brought.has(id) || list !== 'resources') return brought.get(id);
    const same = recordsOfResource(this.merged, id).find((record) => brought.has(record.id));
    return same && brought.get(same.id);
  }

  private receivedOf(list: IdentifiedList): Map<string, string> {
    return entryOf(this.received, list, () => new Map<string, string>());
  }

  /** A record whose id is taken here gets one that tells where it comes from, as "<id>@<Project ID>". */
  private newId(list: IdentifiedList, id: string): string {
    const used = entryOf(this.used, list, () => new Set(this.member.rest[list]?.map((record) => record.id)));
    const owner =
      this.members.find(({ key }) => key === memberKeyOf(id)) ??
      (used.has(id) ? this.members.find(({ rest }) => rest[list]?.some((record) => record.id === id)) : undefined);
    return freeId(owner ? `${localId(owner.key, id)}@${memberCode(this.merged, owner.key)}` : id, used);
  }
}

function isReordered(before: readonly Identified[], now: readonly Identified[]): boolean {
  const left = before.filter(({ id }) => byId(now).has(id));
  const stayed = now.filter(({ id }) => byId(before).has(id));
  return left.some(({ id }, place) => id !== stayed[place].id);
}

/** The very same list each time, so that what is made of it is remembered. */
const none: readonly Identified[] = [];
