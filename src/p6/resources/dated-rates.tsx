import { useState } from 'react';
import { formatDay } from '../../basics/dates';
import { RecordKeys } from '../../basics/ids';
import type { Time } from '../../basics/time';
import { datedRates } from '../../core/cost/rates';
import { addRate, replaceRate, withMaxUnits } from '../../core/edits/dated-rates';
import type { RateEntry, Resource, Role } from '../../core/schedule/resources';
import { fieldsNamedBy } from '../../panes/field-columns';
import { useFittedColumns } from '../../panes/fitted-columns';
import { UnitsInput } from '../../panes/units-input';
import { AddButton } from '../../ui/controls/add-button';
import { noneYet } from '../../ui/controls/empty-list';
import { DateInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { priceLevelColumns } from './price-levels';

const resourceWords = { date: 'Effective date', limit: 'Max units / h', add: 'Add rate' };
const roleWords = { date: 'Effective Date', limit: 'Max Units / Time', add: 'Add' };

interface DatedRatesProps<Holder> {
  holder: Holder;
  isRole?: boolean;
  dataDate: Time | null;
  /** Takes an edit of the resource or role as it is at that moment. */
  change: (edit: (holder: Holder) => Holder) => void;
}

/** The prices and limits of a resource or role that hold from a day on. */
export function DatedRates<Holder extends Resource | Role>(props: DatedRatesProps<Holder>) {
  const { holder, isRole, dataDate, change } = props;
  const [typed, setTyped] = useState<RateEntry | null>(null);
  const words = isRole ? roleWords : resourceWords;
  const replace = (rate: RateEntry, changed: RateEntry | null) => {
    if (changed) keys.handOn(rate, changed);
    change((edited) => replaceRate(edited, rate, changed));
  };

  const nameOf = ({ from }: RateEntry) => formatDay(from);
  const field = fieldsNamedBy(nameOf);
  const date = field({ head: words.date, width: 126 }, DateInput, (rate) => ({
    value: rate.from,
    onChange: (from) => from !== null && replace(rate, { ...rate, from }),
    onKeyDown: () => setTyped(typed ?? rate),
    onBlur: () => setTyped(null),
  }));
  const limit = field({ head: words.limit, width: 100, align: 'right' }, UnitsInput, (rate) => ({
    placeholder: 'unchanged',
    value: rate.maxUnitsPerHour ?? null,
    onChange: (units) => replace(rate, withMaxUnits(rate, units)),
    onClear: () => replace(rate, withMaxUnits(rate, null)),
  }));
  const prices = priceLevelColumns(nameOf, (changed, rate) => replace(rate, changed));
  const columns = isRole ? [date, limit, ...prices] : [date, ...prices, limit];
  return (
    <>
      <div className="tall-heads">
        <Grid
          label="Prices and limits over time"
          columns={useFittedColumns(columns, datedRates(holder), holder)}
          rows={typed ? inOrderBefore(typed, datedRates(holder)) : datedRates(holder)}
          keyOf={keys.keyOf}
          onRemove={(rate) => replace(rate, null)}
          removeLabel="Remove"
          empty={noneYet('dated prices', 'Until one is added, the price stays the same.')}
        />
      </div>
      <AddButton label={words.add} onClick={() => change((edited) => addRate(edited, dataDate))} />
    </>
  );
}

/** Rates have no id and a new date moves them, so each change goes on under the key of the rate before it. */
const keys = new RecordKeys<RateEntry>();

/** The rates as they stood before a date was typed: a row that moves would lose the place within its date. */
function inOrderBefore(typed: RateEntry, rates: readonly RateEntry[]): RateEntry[] {
  const dateOf = (rate: RateEntry) => (keys.keyOf(rate) === keys.keyOf(typed) ? typed.from : rate.from);
  return rates.toSorted((a, b) => dateOf(a) - dateOf(b));
}
