import { aNumberFrom, aText, isRecord, listOf, recordOf } from '../basics/shapes';
import type { ProjectMember, StoredCopy } from '../core/schedule/schedule';

const aStoredCopy = recordOf<StoredCopy>(
  { place: aText, id: aText, version: aNumberFrom(0, Number.MAX_SAFE_INTEGER), savedAt: aText },
  ['place', 'id', 'version'],
);

/** The sound ones among the copies that a record from outside names. */
export const storedCopies = listOf(aStoredCopy);

/** One of several projects that were kept as one. Earlier builds knew a single copy, by the fields of the project itself. */
export function memberWithCopies(member: ProjectMember): ProjectMember {
  if (!isRecord(member) || !('dbId' in member)) return { ...member, copies: storedCopies(member.copies) ?? [] };
  const { dbId, version, place, ...others } = member as typeof member & Record<'dbId' | 'version' | 'place', unknown>;
  return { ...others, copies: storedCopies([{ id: dbId, version, place }])! };
}
