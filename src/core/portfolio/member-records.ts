import { entryOf } from '../../basics/grouping';
import { sameJson } from '../../basics/unchanged';
import { byId } from '../schedule/lookups';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { freeId, localId, memberCode, memberId, memberKeyOf } from './members';
import {
  combineByName,
  type Identified,
  type IdentifiedList,
  identifiedLists,
  type NamedList,
  type NamedRecord,
  namedLists,
  nameOf,
  type Translate,
  united,
  withReferences,
} from './shared-records';

/** The shared records as one project keeps them, once the rest of the project has been translated. */
export class MemberRecords {
  private readonly merged: Schedule;
  private readonly member: ProjectMember;
  private readonly members: readonly ProjectMember[];
  /** Records of other projects that this one refers to and that need an id of their own here. */
  private readonly copied = new Map<IdentifiedList, Map<string, string>>();
  private readonly used = new Map<IdentifiedList, Set<string>>();

  constructor(merged: Schedule, members: readonly ProjectMember[], member: ProjectMember) {
    this.merged = merged;
    this.members = members;
    this.member = member;
  }

  readonly translate: Translate = (list, id) => {
    const owner = this.ownerInTheWay(list, id);
    if (!owner) return localId(this.member.key, id);
    const copies = entryOf(this.copied, list, () => new Map<string, string>());
    return entryOf(copies, id, () =>
      freeId(`${localId(owner.key, id)}@${memberCode(this.merged, owner.key)}`, this.usedIds(list)),
    );
  };

  /** The ids that this project's records have or will have. */
  private usedIds(list: IdentifiedList): Set<string> {
    return entryOf(this.used, list, () => {
      const records: readonly Identified[] = this.merged[list] ?? [];
      const own = records.filter(({ id }) => !this.ownerInTheWay(list, id));
      return new Set(own.map(({ id }) => localId(this.member.key, id)));
    });
  }

  lists(): Partial<Schedule> {
    const lists: Record<string, unknown> = {};
    // Records that refer to others come first, so that it is known what has to be copied.
    for (const list of identifiedLists.toReversed()) {
      const records: readonly Identified[] | undefined = this.merged[list];
      if (!records) {
        // The last record was removed.
        if (this.member.rest[list]?.length) lists[list] = [];
        continue;
      }
      const localised = (record: Identified): Identified => {
        const own = withReferences(list, record, this.translate);
        const id = this.translate(list, record.id);
        return id === own.id ? own : { ...own, id };
      };
      const own = records.filter(({ id }) => !this.ownerInTheWay(list, id)).map(localised);
      for (const id of this.copied.get(list)?.keys() ?? []) {
        const record = byId(records).get(id);
        if (record) own.push(localised(record));
      }
      lists[list] = own;
    }
    for (const list of namedLists) {
      const records = this.merged[list];
      if (records) lists[list] = this.ownByName(list, records);
      else if (this.member.rest[list]?.length) lists[list] = [];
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
