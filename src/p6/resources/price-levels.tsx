import { type PriceHolder, priceAtLevel, priceLevelLabels, withPriceLevel } from '../../core/cost/rates';
import { formatPrice } from '../../core/fields/display';
import type { Resource, Role } from '../../core/schedule/resources';
import { fieldsNamedBy } from '../../panes/field-columns';
import { type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { Grid } from '../../ui/controls/grid';
import { PriceInput } from './price-input';
import { beginRate, typedRate } from './typed-rates';

/** A column with fields for each of the price levels, for a grid of whatever has prices. */
export function priceLevelColumns<Holder extends PriceHolder>(
  nameOf: (holder: Holder) => string,
  set: (changed: Holder, old: Holder) => void,
  begin?: (holder: Holder) => void,
): FittedColumn<Holder>[] {
  return priceLevelLabels.map((head, level) => {
    const priceOf = (holder: Holder) => priceAtLevel(holder, level);
    const text = (holder: Holder) => formatPrice(priceOf(holder));
    return fieldsNamedBy(nameOf)({ head, width: 74, align: 'right', text, holder: 'field' }, PriceInput, (holder) => ({
      value: priceOf(holder),
      onFocus: () => begin?.(holder),
      onChange: (price) => set(withPriceLevel(holder, level, price), holder),
    }));
  });
}

interface PriceLevelsTableProps<Holder> {
  /** The resource or role whose own prices are edited. */
  x: Holder;
  set: (changed: Holder) => void;
}

/** The prices of one resource or role at the five levels, side by side. */
export function PriceLevelsTable<Holder extends Resource | Role>({ x, set }: PriceLevelsTableProps<Holder>) {
  const columns = priceLevelColumns<Holder>(
    ({ code }) => code,
    (changed, old) => set(typedRate(() => changed)(old)),
    beginRate,
  );
  return <Grid label="Prices" columns={useFittedColumns(columns, [x], x)} rows={[x]} />;
}
