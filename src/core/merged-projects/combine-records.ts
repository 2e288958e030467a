import { remembered } from '../../basics/remembered';
import { sameContent } from '../../basics/unchanged';
import { memberId, memberKeyOf, originOf } from '../schedule/member-ids';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { type IdentifiedList, identifiedLists, namedLists } from '../schedule/shared-lists';
import { combineByName, type Identified, type Translate, withReferences } from './shared-records';

/** The shared records of several projects in common lists, and for each project the ids that its own have there. */
export const combineRecords = remembered((members: readonly ProjectMember[]): CombinedRecords => {
  const newIds = members.map(() => new Map<string, string>());
  const translators = newIds.map(
    (ids): Translate =>
      (list, id) =>
        ids.get(`${list} ${id}`) ?? id,
  );
  const lists: Record<string, unknown> = {};
  for (const list of identifiedLists) {
    const candidates = findTwins(list, members);
    const setIds = (idOf: (original: Candidate) => string) => {
      for (const one of candidates) newIds[one.m].set(`${list} ${one.record.id}`, idOf(originalOf(one)));
    };
    const contentOf = ({ m, record }: Candidate) => withReferences(list, { ...record, id: '' }, translators[m]);

    // Records below different parents differ too, so telling some apart may tell others apart.
    for (let differing = candidates; differing.length > 0; ) {
      setIds(({ m, record }) => memberId(members[m].key, record.id));
      differing = candidates.filter((one) => one.twin && !sameContent(contentOf(one), contentOf(one.twin)));
      for (const one of differing) one.twin = null;
    }

    const originals = candidates.filter(({ twin }) => !twin);
    const ids = new Map<Candidate, string>();
    const used = new Set<string>();
    for (const one of originals) {
      const { id } = one.record;
      const isFree = !used.has(id) && !members.some(({ key }) => key === memberKeyOf(id));
      ids.set(one, isFree ? id : memberId(members[one.m].key, id));
      used.add(id);
    }
    setIds((original) => ids.get(original)!);
    if (originals.length > 0) lists[list] = originals.map((one) => ({ ...contentOf(one), id: ids.get(one)! }));
  }
  for (const list of namedLists) {
    const combined = combineByName(members.map(({ rest }) => rest[list] ?? []));
    if (combined.length > 0) lists[list] = combined;
  }
  return { lists, translators };
});

interface CombinedRecords {
  lists: Partial<Schedule>;
  translators: Translate[];
}

/** A record of one project, and the record of another that it may be the same as. */
interface Candidate {
  /** The place of its project. */
  m: number;
  record: Identified;
  twin: Candidate | null;
}

/** Twins are records with the same id in an earlier project, and the records that copies were made of. */
function findTwins(list: IdentifiedList, members: readonly ProjectMember[]): Candidate[] {
  const byMember = members.map(({ rest }, m) => {
    const records: readonly Identified[] = rest[list] ?? [];
    return new Map(records.map((record): [string, Candidate] => [record.id, { m, record, twin: null }]));
  });
  const candidates = byMember.flatMap((records) => [...records.values()]);
  for (const candidate of candidates) {
    const { m, record } = candidate;
    const origin = originOf(record.id);
    const owner = members.findIndex((member, index) => index !== m && member.code === origin?.code);
    const earlier = byMember.slice(0, m).find((records) => records.has(record.id));
    candidate.twin = byMember[owner]?.get(origin!.id) ?? earlier?.get(record.id) ?? null;
  }
  return candidates;
}

function originalOf(candidate: Candidate): Candidate {
  let original = candidate;
  while (original.twin) original = original.twin;
  return original;
}
