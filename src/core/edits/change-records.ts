import { changedById } from '../../basics/lists';
import type { Schedule } from '../schedule/schedule';
import type { IdentifiedList } from '../schedule/shared-lists';

export type RecordList = IdentifiedList | 'assignments' | 'financialPeriods' | 'periods' | 'budgetChanges' | 'funding';
export type RecordOf<List extends RecordList> = NonNullable<Schedule[List]>[number];

/** The schedule with another record at the end of a list. */
export function addRecord<List extends RecordList>(schedule: Schedule, list: List, record: RecordOf<List>): Schedule {
  return { ...schedule, [list]: [...(schedule[list] ?? []), record] };
}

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

/** The schedule without one record of a list; the very same schedule when it is missing. */
export function removeRecord(schedule: Schedule, list: RecordList, id: string): Schedule {
  const records: readonly { id: string }[] = schedule[list] ?? [];
  const kept = records.filter((record) => record.id !== id);
  return kept.length === records.length ? schedule : { ...schedule, [list]: kept };
}
