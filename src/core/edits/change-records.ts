import { changedById } from '../../basics/lists';
import type { IdentifiedList } from '../portfolio/shared-records';
import type { Schedule } from '../schedule/schedule';

type RecordList = IdentifiedList | 'assignments';
type RecordOf<List extends RecordList> = NonNullable<Schedule[List]>[number];

/** The schedule with one record of a list changed; the very same schedule when the change gives the record back. */
export function changeRecord<List extends RecordList>(
  schedule: Schedule,
  list: List,
  id: string,
  change: (record: RecordOf<List>) => RecordOf<List>,
): Schedule {
  const records: RecordOf<List>[] = schedule[list] ?? [];
  const changed = changedById(records, id, change);
  return changed === records ? schedule : { ...schedule, [list]: changed };
}
