/*
 * Measures the progress of four activities twice, weighted by units and weighted by cost, to show
 * how far the answers drift apart. `work` computes both percentages whatever pricing is chosen;
 * the choice just decides which of them `Result` presents as Performance %. The totals are summed
 * once, when the module loads, and serve both the calculation and the shares in the table.
 * `drawBases` sets the two results side by side and marks the distance between them.
 */
import { roundTo, sum } from '../../../src/basics/numbers';
import { C } from '../../pieces/colors';
import { DataTable } from '../../pieces/data-table';
import { Kpi, Tiles } from '../../pieces/kpi';
import { money, num, numBeside, pc } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range, select } from '../kit/controls';
import { bar, monoFont, scale, trackBar, tx } from '../kit/drawing';

/**
 * The weights behind both averages. Supply has 200 of 1,000 units but 40 of 60 million in cost, so
 * its progress moves the cost basis over three times as much as the other.
 */
const activities = {
  mobilisation: { name: 'Mobilisation', units: 100, cost: 3_000_000 },
  foundations: { name: 'Foundations', units: 400, cost: 8_000_000 },
  supply: { name: 'GIS supply & delivery', units: 200, cost: 40_000_000 },
  installation: { name: 'GIS installation', units: 300, cost: 9_000_000 },
};

type ActivityKey = keyof typeof activities;
/**
 * `Object.keys` is typed as returning plain strings, hence the cast. The order of the table rows
 * comes from here.
 */
const keys = Object.keys(activities) as ActivityKey[];
const totalUnits = sum(keys.map((key) => activities[key].units));
const totalCost = sum(keys.map((key) => activities[key].cost));

const progressOf = (key: ActivityKey, opening: number) =>
  range(`${activities[key].name} — % complete`, 0, 100, 1, opening);

/** Two percentages that are as many points apart no longer agree. */
const mostApart = 0.3;

interface Figures {
  progress: Record<ActivityKey, number>;
  pricing: '1' | 'c';
  /** Progress of the whole by units and by cost, in per cent. */
  wPct: number;
  cPct: number;
  /**
   * Distance between the two percentages in points, without a sign.
   */
  divergence: number;
  doAgree: boolean;
}

export const dollar = calculator({
  t: 'The $1 rule',
  tag: 'unit price 1.00 versus contract rate',
  controls: {
    mobilisation: progressOf('mobilisation', 100),
    foundations: progressOf('foundations', 60),
    supply: progressOf('supply', 30),
    installation: progressOf('installation', 10),
    pricing: select<'1' | 'c'>('Resource priced at', {
      1: '1.00 — the weightage resource',
      c: 'Contract rate — the cost resource',
    }),
  },
  // Whatever is left of the controls after `pricing` is taken as progress, so those controls must
  // bear the keys of `activities`. At the opening values the units give 43,000 / 1,000 = 43% and
  // the costs 34.5%, which is 8.5 points apart.
  work({ pricing, ...progress }): Figures {
    const wPct = sum(keys.map((key) => activities[key].units * progress[key])) / totalUnits;
    const cPct = sum(keys.map((key) => activities[key].cost * progress[key])) / totalCost;
    // Rounding removes the tiny remainders of binary fractions, which could otherwise put a
    // difference of exactly 0.3 on the wrong side of the limit.
    const divergence = roundTo(Math.abs(wPct - cPct), 9);
    return { progress, pricing, wPct, cPct, divergence, doAgree: divergence < mostApart };
  },
  chal: {
    text: 'Change the progress of “GIS supply & delivery” until both bases give the same overall percent complete, less than 0.3 points apart.',
    // With the other activities as they open, supply at 48% solves it: 46.6% by units and 46.5% by
    // cost.
    test: ({ doAgree }) => doAgree,
  },
  Result: (figures) => {
    const { progress, pricing, wPct, cPct, divergence, doAgree } = figures;
    const isByUnits = pricing === '1';
    return (
      <>
        <Tiles>
          <Kpi
            k="Performance % (P6)"
            v={`${num(isByUnits ? wPct : cPct, 1)}%`}
            sub={isByUnits ? 'unit price 1.00' : 'unit price = contract rate'}
            tone="good"
          />
          <Kpi k="Weightage basis" v={`${num(wPct, 1)}%`} sub="units ÷ total units" />
          <Kpi k="Cost basis" v={`${num(cPct, 1)}%`} sub="value ÷ total value" />
          <Kpi k="Divergence" v={`${numBeside(mostApart, divergence, 1)} pts`} tone={doAgree ? 'good' : 'bad'} />
        </Tiles>
        <DataTable
          head={['Activity', 'Units', 'Weightage', 'Cost (AED)', 'Cost share', '% done']}
          label="Activities by units and by cost"
        >
          {keys.map((key) => {
            const { name, units, cost } = activities[key];
            return (
              <tr key={key}>
                <td>{name}</td>
                <td>{units}</td>
                <td>{pc(units / totalUnits)}</td>
                <td>{money(cost)}</td>
                <td>{pc(cost / totalCost)}</td>
                <td>{progress[key]}%</td>
              </tr>
            );
          })}
        </DataTable>
        <Advice
          kind={doAgree ? 'ok' : 'hint'}
          lead={`Same programme, same progress entries, ${
            doAgree ? 'and the two bases now agree.' : `two different answers — ${num(wPct, 1)}% and ${num(cPct, 1)}%.`
          }`}
        >
          Only the unit price on the resource differs. {activities.supply.name} is{' '}
          {pc(activities.supply.cost / totalCost)} of the money but {pc(activities.supply.units / totalUnits)} of the
          weighted work, so progress by cost leaps on the day the crates arrive, when hardly any work has been done on
          site. That is why the weight has a labour resource of its own, priced at 1.00: by labour units, Performance %
          Complete reads weighted progress, and the money, which is material, stays out of it.
        </Advice>
        <Chart
          ratio={0.26}
          label="Two progress bars comparing weightage-based and cost-based percent complete"
          draw={drawBases(figures)}
        />
      </>
    );
  },
});

function drawBases({ wPct, cPct, divergence }: Figures): Draw {
  return (g, w, ht) => {
    const isNarrow = w < 420;
    const left = isNarrow ? 76 : 118;
    const right = w - 54;
    const top = 14;
    const bottom = ht - 30;
    // Two bars of 38% each leave 24% of the height free between them.
    const height = (bottom - top) * 0.38;
    trackBar(
      g,
      { left, right, y: top, height },
      { label: isNarrow ? 'Weightage' : 'Weightage basis', share: wPct / 100, text: `${num(wPct, 1)}%`, col: C.teal },
    );
    trackBar(
      g,
      { left, right, y: bottom - height, height },
      { label: isNarrow ? 'Cost' : 'Cost basis', share: cPct / 100, text: `${num(cPct, 1)}%`, col: C.grn },
    );
    if (divergence <= mostApart) return;
    // Has to span the same left and right as the tracks above, or the edges of the band would miss
    // the ends of the bars.
    const x = scale(0, 100, left, right);
    // The band starts at the lower result, whichever basis that is, and is as wide as the
    // divergence. At the opening values it covers 34.5 to 43, and its caption is centred below on
    // 38.75.
    const from = Math.min(wPct, cPct);
    bar(g, x(from), top - 5, x(from + divergence) - x(from), bottom - top + 10, 'rgb(176 49 39 / 25%)');
    const middle = x(from + divergence / 2);
    tx(g, `${numBeside(mostApart, divergence, 1)} points apart`, middle, ht - 9, C.red, monoFont(11, 'bold'), 'center');
  };
}
