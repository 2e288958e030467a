import { type PriceHolder, priceAtLevel, priceLevelLabels, withPriceLevel } from '../../core/cost/rates';
import type { Resource, Role } from '../../core/schedule/resources';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { PriceInput } from './price-input';
import { beginRate, typedRate } from './typed-rates';

/** A column with fields for each of the price levels, for a grid of whatever has prices. */
export function priceLevelColumns<Holder extends PriceHolder>(
  set: (changed: Holder, old: Holder) => void,
  begin?: (holder: Holder) => void,
): GridColumn<Holder>[] {
  return priceLevelLabels.map((label, level) => ({
    head: label,
    width: 74,
    align: 'right',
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
  return <Grid label="Prices" columns={columns} rows={[x]} />;
}
