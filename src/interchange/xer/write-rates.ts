import { dayMs, type Time } from '../../basics/time';
import { sameJson } from '../../basics/unchanged';
import { maxUnitsAt, priceAt } from '../../core/cost/rates';
import { byId } from '../../core/schedule/lookups';
import type { Resource, Role } from '../../core/schedule/resources';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { longAgo, ratesBy } from './read-resources';
import { mergeXerRow, type Records, type XerId, xerRowCounter } from './row-edits';
import { formatXerAmount, formatXerDate, parseXerDate } from './rows';

type Owner = Resource | Role;

interface RateTable {
  table: string;
  idField: string;
  /** What stands for the units per hour where there has never been a limit. */
  noLimit: string;
  defaults?: XerRow;
}

/** Writes the prices and limits of the resources or roles where they have changed. Rates of shift periods stay. */
export function writeRates(
  tables: XerTables,
  owners: Records<Owner> & { idField: string; xerId: XerId },
  { table, idField, noLimit, defaults }: RateTable,
): void {
  const rows = rowsOf(tables, table);
  const existingRateRows = ratesBy(
    rows.filter((row) => !row.shift_period_id),
    owners.idField,
  );
  const told = new Set(rows.map((row) => row[owners.idField]));
  const nextId = xerRowCounter(rows, idField);
  const replaced = new Map<XerRow, XerRow[]>();
  const added: XerRow[] = [];

  for (const owner of owners.now) {
    const ownerId = owners.xerId(owner.id);
    const existing = existingRateRows.get(ownerId) ?? [];
    const firstDate = parseXerDate(existing[0]?.start_date) ?? longAgo;
    const readOwner = byId(owners.asRead).get(owner.id);
    const asRead = readOwner && xerRateRows(readOwner, firstDate);
    const now = xerRateRows(owner, firstDate);
    // The price may have stood only in the rates of a shift that is gone.
    const isTold = owner.pricePerUnit === 0 || told.has(ownerId);
    if (isTold && asRead && sameJson([...now], [...asRead])) continue;

    // A rate stays in the row of its date; one that was moved takes a row that has become free.
    const dateOf = (row: XerRow) => parseXerDate(row.start_date) ?? firstDate;
    const free = existing.filter((row) => !now.has(dateOf(row)));
    for (const row of existing) replaced.set(row, []);
    // P6 takes each row by itself, so what holds on is said again.
    let limit = noLimit;
    for (const [from, values] of now) {
      const old = existing.find((row) => dateOf(row) === from) ?? free.shift();
      const dated = { ...values, start_date: formatXerDate(from) };
      const merged = old
        ? mergeXerRow(old, dated, asRead?.get(dateOf(old)))
        : { [idField]: nextId(), [owners.idField]: ownerId, ...dated, ...defaults };
      const isToldLimit = merged.max_qty_per_hr || (old && merged.max_qty_per_hr === old.max_qty_per_hr);
      const row = isToldLimit ? merged : { ...merged, max_qty_per_hr: limit };
      limit = row.max_qty_per_hr || limit;
      if (old) replaced.set(old, [row]);
      else added.push(row);
    }
  }
  tables[table] = [...rows.flatMap((row) => replaced.get(row) ?? row), ...added];
}

/** The prices and limits by the date from which they hold; those before all dated ones hold from a date before these. */
function xerRateRows(owner: Owner, firstDate: Time): Map<Time, XerRow> {
  const dates = (owner.rates ?? []).map(({ from }) => from || firstDate).sort((a, b) => a - b);
  const [first = Number.POSITIVE_INFINITY] = dates;
  const valuesFrom = (from: Time): XerRow => {
    const price = (level: number) => formatXerAmount(priceAt(owner, from, level), 4);
    return {
      cost_per_qty: price(1),
      cost_per_qty2: price(2),
      cost_per_qty3: price(3),
      cost_per_qty4: price(4),
      cost_per_qty5: price(5),
      max_qty_per_hr: formatXerAmount(maxUnitsAt(owner, from)),
    };
  };
  const before = firstDate < first ? firstDate : Math.min(longAgo, first - dayMs);
  // What was read from a file has its plain price as the first dated one too.
  const isToldByFirst = before !== firstDate && sameJson(valuesFrom(before), valuesFrom(first));
  return new Map((isToldByFirst ? dates : [before, ...dates]).map((from) => [from, valuesFrom(from)]));
}
