import type { IdentifiedList } from '../portfolio/shared-records';
import type { Schedule } from '../schedule/schedule';

type RecordOf<List extends IdentifiedList> = NonNullable<Schedule[List]>[number];

/** The schedule with one record of a list changed; the very same schedule when the change gives the record back. */
export function changeRecord<List extends IdentifiedList>(
  schedule: Schedule,
  list: List,
  id: string,
  change: (record: RecordOf<List>) => RecordOf<List>,
): Schedule {
  const records: readonly RecordOf<List>[] = schedule[list] ?? [];
  const place = records.findIndex((record) => record.id === id);
  const changed = place < 0 ? undefined : change(records[place]);
  return !changed || changed === records[place] ? schedule : { ...schedule, [list]: records.with(place, changed) };
}
