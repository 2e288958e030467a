import { rekeyed } from '../../basics/grouping';
import type { PeriodActuals } from '../schedule/schedule';

type NewId = (id: string) => string | undefined;

/** What a closed period tells of an activity whose assignments and expenses have other ids. */
export function withPartIds(then: PeriodActuals, work: NewId, bills: NewId): PeriodActuals {
  const { assignments, expenses } = then;
  return {
    ...then,
    ...(assignments && { assignments: rekeyed(assignments, work) }),
    ...(expenses && { expenses: rekeyed(expenses, bills) }),
  };
}
