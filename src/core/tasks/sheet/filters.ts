import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { MspFilterId, MspGroupId, MspRowOptions, MspSheetRow, MspSortId } from './records';

export const mspFilters: readonly (readonly [MspFilterId, string])[] = [];
export const mspGroups: readonly (readonly [MspGroupId, string])[] = [];
export const mspSorts: readonly (readonly [MspSortId, string])[] = [];

/** Whether a task passes a built-in filter. */
export function matchesMspFilter(
  _task: Activity,
  _filter: MspFilterId,
  _statusDate: Time | null,
  _dateRange: MspRowOptions['dateRange'],
): boolean {
  return true;
}

/** Whether a highlight marks a row. */
export function isHighlighted(_row: MspSheetRow, _highlight: MspFilterId, _statusDate: Time | null): boolean {
  return false;
}
