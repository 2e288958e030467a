/*
 * Writes the shifts, then matches their periods to the rows of SHIFTPER, and at last removes the
 * resource rates of the periods that are gone. Rows to be moved, dropped or added are only
 * gathered while the shifts are gone through; the table is replaced once afterwards, so the
 * matching sees the rows as they were.
 */
import { byId } from '../../core/schedule/lookups';
import type { ShiftPeriod } from '../../core/schedule/resources';
import type { XerRow } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { listRows, type XerExport } from './export-state';
import { goneIds, removeXerRows, replaceXerRows, xerRowCounter } from './row-edits';
import { formatXerAmount, numberOf, rowsBy } from './rows';

/** A period keeps its row wherever it is moved, as the rates of resources refer to it. One that is gone takes them along. */
export function writeShifts(work: XerExport): void {
  const { tables } = work;
  const shifts = listRows(work, 'shifts');
  replaceXerRows(tables, { ...shifts, fields: ({ name }) => ({ shift_name: name }) });

  const rows = rowsOf(tables, 'SHIFTPER');
  const rowsOfShifts = rowsBy(rows, 'shift_id');
  const nextId = xerRowCounter(rows, 'shift_period_id');
  const moved = new Map<XerRow, XerRow>();
  const goneShifts = goneIds(shifts);
  const gone = new Set(rows.filter((row) => goneShifts.has(row.shift_id)));
  const added: XerRow[] = [];
  for (const { id, periods } of shifts.now) {
    // A shift that was not read gets no rows to match, even if some in the table bear its ID.
    const { taken, free } = matchPeriods(periods, byId(shifts.asRead).has(id) ? rowsOfShifts.get(id) : []);
    for (const period of periods) {
      const old = taken.get(period);
      const hour = { shift_start_hr_num: formatXerAmount(period.start) };
      if (!old) added.push({ shift_period_id: nextId(), shift_id: shifts.xerId(id), ...hour });
      else if (startOf(old) !== period.start) moved.set(old, { ...old, ...hour });
    }
    for (const row of free) gone.add(row);
  }
  tables.SHIFTPER = [...rows.filter((row) => !gone.has(row)).map((row) => moved.get(row) ?? row), ...added];
  // Rates outside any shift have no period ID, so an empty ID in this set would take them along.
  const goneRates = new Set([...gone].map((row) => row.shift_period_id).filter(Boolean));
  removeXerRows(tables, 'RSRCRATE', (rate) => goneRates.has(rate.shift_period_id));
}

const startOf = (row: XerRow) => numberOf(row, 'shift_start_hr_num');

/** Gives each period the row that it was read from; to one made anew, that of its hour or else one that has become free. */
function matchPeriods(periods: readonly ShiftPeriod[], rows: readonly XerRow[] = []) {
  const taken = new Map<ShiftPeriod, XerRow>();
  const free = new Set(rows);
  const take = (fits: (period: ShiftPeriod, row: XerRow) => boolean) => {
    for (const period of periods) {
      const row = !taken.has(period) && [...free].find((one) => fits(period, one));
      if (!row) continue;
      taken.set(period, row);
      free.delete(row);
    }
  };
  // The order of the passes matters. Say row 11 starts at 8 and row 12 at 16, and period 12 is
  // moved to 8: it must take row 12 by its ID before the hour is looked at, or it would get row 11
  // and the rates of that one.
  take(({ id }, row) => id !== undefined && id === row.shift_period_id);
  take(({ start }, row) => start === startOf(row));
  take(() => true);
  return { taken, free };
}
