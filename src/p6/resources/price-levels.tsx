import { type PriceHolder, priceAtLevel, priceLevelLabels, withPriceLevel } from '../../core/cost/rates';
import { formatPrice } from '../../core/fields/display';
import type { Resource, Role } from '../../core/schedule/resources';
import { type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { Grid } from '../../ui/controls/grid';
import { PriceInput } from './price-input';
import { beginRate, typedRate } from './typed-rates';

/** A column with fields for each of the price levels, for a grid of whatever has prices. */
export function priceLevelColumns<Holder extends PriceHolder>(
  set: (changed: Holder, old: Holder) => void,
  begin?: (holder: Holder) => void,
): FittedColumn<Holder>[] {
  return priceLevelLabels.map((label, level) => ({
    head: label,
    width: 74,
    align: 'right',
    text: (holder) => formatPrice(priceAtLevel(holder, level)),
    holder: 'field',
    cell: (holder) => (
      <PriceInput
        title={label}
        value={priceAtLevel(holder, level)}
        onFocus={() => begin?.(holder)}
        onChange={(price) => set(withPriceLevel(holder, level, price), holder)}
      />
    ),
  }));
}

interface PriceLevelsTableProps<Holder> {
  /** The resource or role whose own prices are edited. */
  x: Holder;
  set: (changed: Holder) => void;
}

/** The prices of one resource or role at the five levels, side by side. */
export function PriceLevelsTable<Holder extends Resource | Role>({ x, set }: PriceLevelsTableProps<Holder>) {
  const columns = priceLevelColumns<Holder>((changed, old) => set(typedRate(() => changed)(old)), beginRate);
  return <Grid label="Prices" columns={useFittedColumns(columns, [x], x)} rows={[x]} />;
}
