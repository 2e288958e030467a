import { firstFree } from '../../../basics/texts';
import type { MspCustomFilter } from './records';

/** The filters that a user has made, and the name of the one that is applied. */
export interface OwnFilters {
  customFilters: MspCustomFilter[];
  customFilter: string | null;
}

/** A filter to begin with, under a name that no other has. */
export function newTaskFilter({ customFilters }: OwnFilters): MspCustomFilter {
  const names = customFilters.map(({ name }) => name);
  return {
    name: firstFree('Filter ', customFilters.length + 1, names),
    rows: [{ join: 'and', field: 'name', test: 'contains', value: '' }],
  };
}

/**
 * The filters with one that was made or edited; the name before the edit is null for a new one. It takes the place of a
 * namesake, and stays applied under a new name.
 */
export function withFilter(
  { customFilters, customFilter }: OwnFilters,
  formerName: string | null,
  filter: MspCustomFilter,
): OwnFilters {
  const name = filter.name.trim() || 'Filter';
  const rows = filter.rows.filter(({ field }) => field !== '');
  return {
    customFilters: [...customFilters.filter((one) => one.name !== formerName && one.name !== name), { name, rows }],
    customFilter: customFilter !== null && customFilter === formerName ? name : customFilter,
  };
}

/** The filters without one. If it is applied, none is any more. */
export function withoutFilter({ customFilters, customFilter }: OwnFilters, name: string): OwnFilters {
  return {
    customFilters: customFilters.filter((one) => one.name !== name),
    customFilter: customFilter === name ? null : customFilter,
  };
}
