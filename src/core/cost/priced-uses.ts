import { sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { type Prices, priceAt, ratePeriods } from './rates';
import type { Use } from './uses';

/** What units cost that are used over time, at the prices of each day. */
export function atPrices(use: Use, prices: Prices): Use {
  const { from, to } = use;
  const parts = partsByPrice(use, prices);
  const by = (time: Time) =>
    sum(
      parts.map(({ start, end, before, price }) => (time > start ? price * (use.by(Math.min(time, end)) - before) : 0)),
    );
  return { from, to, amount: by(to), by };
}

/** What a unit of these costs on average. */
export function averagePrice(uses: readonly Use[], prices: Prices): number {
  const units = sum(uses.map(({ amount }) => amount));
  return units === 0 ? 0 : sum(uses.map((use) => atPrices(use, prices).amount)) / units;
}

/** What the first of these units cost. */
export function costOfFirst(units: number, uses: readonly Use[], prices: Prices): number {
  let open = units;
  const costs = uses.flatMap((use) =>
    partsByPrice(use, prices).map(({ end, before, price }) => {
      const part = Math.min(open, use.by(end) - before);
      open -= part;
      return price * part;
    }),
  );
  return sum(costs);
}

function partsByPrice(use: Use, { holder, level }: Prices) {
  return ratePeriods(holder, use.from, use.to).map(([start, end]) => {
    return { start, end, before: use.by(start), price: priceAt(holder, start, level) };
  });
}
