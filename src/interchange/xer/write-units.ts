import { unitOfType } from '../../core/edits/resources';
import type { Resource } from '../../core/schedule/resources';
import type { XerTables } from '../../core/schedule/schedule';
import { unitText } from './read-resources';
import { KeyedRows } from './row-edits';

/** Tells the id of what a resource is measured in, which gets a row if none says it; empty for what is usual for its type. */
export function unitIds(tables: XerTables): (resource: Resource) => string {
  let rows: KeyedRows | undefined;
  return ({ type, unit }) => {
    if (unit === '' || unit === unitOfType(type, 'h')) return '';
    rows ??= new KeyedRows(tables, { table: 'UMEASURE', idField: 'unit_id', keyOf: unitText, counts: 'first' });
    const row = rows.find(unit) ?? rows.put(unit, { seq_num: '0', unit_abbrev: unit, unit_name: unit });
    return row.unit_id;
  };
}
