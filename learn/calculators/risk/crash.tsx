/*
 * Lets the learner buy days on three activities and shows what the purchase does to the finish and
 * to the cost. The sliders go through work, which counts only critical days as saved and caps them
 * at the float of the parallel chain, while every day bought is paid for. Result explains waste
 * and overshoot, and isSolved decides both the challenge and the tone of the advice. The model
 * answer and the curve in the chart come from cheapestFirst, independent of what the learner has
 * bought. Names, rates and maximums are kept in the constants at the top, which feed the sliders,
 * the sums and the texts.
 */
import { sum } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { money } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { axes, bar, dashedLine, dot, gridY, monoFont, type Point, poly, scale } from '../kit/drawing';
import { labelsOf } from '../kit/labels';

interface Activity {
  name: string;
  /** The most days that can be bought. */
  most: number;
  /** What one of them costs, in AED. */
  rate: number;
}

/**
 * Eight days here cost 176,000, so a target of 12 days needs at least two days of the dearer
 * steel.
 */
const piling: Activity = { name: 'Piling', most: 8, rate: 22_000 };
const steel: Activity = { name: 'Steel erection', most: 10, rate: 31_000 };
/** It does not drive completion. */
const fencing = { name: 'Fencing', most: 10, rate: 9_000, float: 20 };

/** The float of the chain beside the critical path: beyond it, that chain drives completion. */
const parallelFloat = 15;
/**
 * The days are a minimum, while the cost has to stay below the budget: exactly 350,000 is not
 * enough.
 */
const target = { days: 12, budget: 350_000 };

interface Figures {
  /** Days bought on critical activities. */
  bought: number;
  /**
   * At most bought, and at most the float of the parallel chain: 18 days bought save 15.
   */
  saved: number;
  /**
   * Includes wasted, so days on the fence raise the effective rate as well.
   */
  cost: number;
  /** Spent on work that does not drive completion. */
  wasted: number;
}

export const crash = calculator({
  t: 'Crash optimiser',
  tag: 'cheapest critical days first',
  controls: {
    piling: range(`${piling.name} (critical)`, 0, piling.most, 1, 0),
    steel: range(`${steel.name} (critical)`, 0, steel.most, 1, 0),
    fencing: range(`${fencing.name} — ${fencing.float} d float`, 0, fencing.most, 1, 0),
  },
  work(days): Figures {
    // Fencing is left out on purpose: its days add to the cost and save nothing.
    const bought = days.piling + days.steel;
    const wasted = days.fencing * fencing.rate;
    return {
      bought,
      saved: Math.min(bought, parallelFloat),
      cost: days.piling * piling.rate + days.steel * steel.rate + wasted,
      wasted,
    };
  },
  chal: {
    text: 'Save 12 days for less than AED 350,000. Before you buy the cheapest day, ask what it does to the finish.',
    test: isSolved,
  },
  Result: (figures) => {
    const { bought, saved, cost, wasted } = figures;
    // Days paid for after the parallel chain has taken over. Buying all 18 critical days leaves 3
    // here, at a cost of 486,000, which makes 32,400 for each day saved, more than the rate of
    // either activity.
    const beyond = bought - saved;
    return (
      <>
        <Tiles>
          <Kpi k="Days bought" v={`${bought} d`} sub="on critical activities" />
          <Kpi
            k="Days actually saved"
            v={`${saved} d`}
            sub="capped by parallel path"
            tone={saved === bought ? 'good' : 'bad'}
          />
          <Kpi k="Total cost" v={`AED ${money(cost)}`} tone={cost < target.budget ? 'good' : 'bad'} />
          <Kpi k="Effective rate" v={saved > 0 ? `AED ${money(cost / saved)}/d` : '—'} />
          <Kpi
            k="Wasted spend"
            v={`AED ${money(wasted)}`}
            sub="on non-critical work"
            tone={wasted > 0 ? 'bad' : 'good'}
          />
        </Tiles>
        {wasted > 0 && (
          <Advice kind="no" lead={`You are compressing ${fencing.name}, which has ${fencing.float} days of float.`}>
            At AED {money(fencing.rate)} it is the cheapest day on offer, and it saves nothing: the fence was never what
            everybody waits for. Compare rates only among activities that drive completion. So far that is AED{' '}
            {money(wasted)} for zero days.
          </Advice>
        )}
        {beyond > 0 && (
          <Advice kind="no" lead="The critical path has moved.">
            A parallel chain had {parallelFloat} days of float, and you have used them up. That chain now drives
            completion, so crashing this one further buys nothing. You have paid for {counted(beyond, 'day')} that you
            did not get. Work out the critical path anew after every step.
          </Advice>
        )}
        <Advice kind={isSolved(figures) ? 'ok' : 'hint'} lead={`Optimal solution for ${target.days} days:`}>
          <CheapestPlan />
        </Advice>
        <Chart
          ratio={0.3}
          label="Time cost trade-off showing cumulative days saved against cumulative cost"
          draw={drawTradeOff(figures)}
        />
      </>
    );
  },
});

/**
 * Looks at the days saved and not at those bought. The cheapest way to 12 days costs 300,000,
 * while 10 days of steel and 2 of piling cost 354,000 and fail.
 */
function isSolved({ saved, cost }: Figures): boolean {
  return saved >= target.days && cost < target.budget;
}

/** The days to buy, from the cheapest critical activity on. */
function cheapestFirst(days: number): { activity: Activity; days: number }[] {
  // Shared by the steps of the map below, so the activities have to be visited in order of price.
  // For 12 days piling takes 8 and leaves 4 for steel.
  let left = days;
  // The array is made anew on each call, so sorting in place changes nothing outside.
  return [piling, steel]
    .sort((one, other) => one.rate - other.rate)
    .map((activity) => {
      // An activity gives no more than it has, and 0 once nothing is left to buy. Days beyond the
      // 18 available are dropped without notice.
      const taken = Math.min(left, activity.most);
      left -= taken;
      return { activity, days: taken };
    });
}

function CheapestPlan() {
  const plan = cheapestFirst(target.days);
  // The sum shown after these steps is taken from the same plan, so the parts and the total stay
  // in agreement: 176,000 + 124,000 = 300,000.
  const steps = plan.map(
    ({ activity: { name, rate }, days }) => `${days} d from ${name} @ ${money(rate)}/d = AED ${money(days * rate)}`,
  );
  return (
    <>
      {steps.join(' + ')} = <b>AED {money(sum(plan.map(({ activity, days }) => days * activity.rate)))}</b>. Buy the
      cheapest critical days first. When that activity has no more to give, go on to the next cheapest.
    </>
  );
}

function drawTradeOff({ saved, cost }: Figures): Draw {
  return (g, w, ht) => {
    const pad = { l: 46, r: 14, t: 20, b: 36 };
    const right = w - pad.r;
    const bottom = ht - pad.b;
    // Eighteen is the most that both critical activities offer together, 8 + 10. The same number
    // is used for the curve and the day labels, so the three have to change together if a maximum
    // does.
    const x = scale(0, 18, pad.l, right);
    // Leaves room for the dearest purchase, all three sliders at their maximum: 176,000 + 310,000
    // + 90,000 = 576,000.
    const y = scale(0, 620_000, bottom, pad.t);
    // Starts at the origin, which makes the length of the array equal to the number of the day
    // about to be added.
    const curve: Point[] = [[x(0), y(0)]];
    let total = 0;
    for (const { activity, days } of cheapestFirst(18)) {
      for (let day = 0; day < days; day++) {
        total += activity.rate;
        // The length is read before the push, so the first day lands at 1 with a total of 22,000.
        // The curve climbs by 22,000 a day up to day 8 and by 31,000 after it.
        curve.push([x(curve.length), y(total)]);
      }
    }

    // Painted first, so that the grid, the curve and the lines lie on top of the tinted area below
    // the budget and up to the target day.
    bar(g, x(0), y(target.budget), x(target.days) - x(0), bottom - y(target.budget), 'rgb(46 125 82 / 10%)');
    gridY(g, w, ht, pad, 4);
    axes(g, w, ht, pad, 'days saved →');
    const labels = labelsOf(g, w, ht);
    for (let day = 0; day <= 18; day += 3) labels.put(`${day}`, [[x(day), bottom + 16, 'center']], C.mute);
    // Counted in thousands, which the scale does not know, hence the factor of 1000 when placing
    // them.
    for (let value = 0; value <= 600; value += 200) {
      labels.put(`${value}k`, [[pad.l - 9, y(value * 1000) + 4, 'right']], C.mute);
    }
    const budget: [Point, Point] = [
      [x(0), y(target.budget)],
      [right, y(target.budget)],
    ];
    // Gives both ends of a vertical line, so that drawing it and keeping labels off it use the
    // same coordinates.
    const upright = (day: number): [Point, Point] => [
      [x(day), pad.t],
      [x(day), bottom],
    ];
    dashedLine(g, ...budget, C.grn);
    dashedLine(g, ...upright(target.days), C.grn);
    dashedLine(g, ...upright(parallelFloat), C.red);
    poly(g, curve, C.navy);
    // Stands at the learner's own cost, which includes the fence, so waste lifts the dot above the
    // curve.
    dot(g, x(saved), y(cost), 6, C.amb);

    // The axes, the lines, the curve and the dot are all registered before the labels inside the
    // plot are placed. A line added to the drawing needs its own call here.
    labels.avoid([x(0), pad.t], [x(0), bottom], [right, bottom]);
    labels.avoid(...budget);
    labels.avoid(...upright(target.days));
    labels.avoid(...upright(parallelFloat));
    labels.avoid(...curve);
    labels.avoid([x(saved) - 5, y(cost)], [x(saved) + 5, y(cost)]);
    labels.put(`target ${target.days} d`, [[x(target.days) + 8, 13, 'right']], C.grn);
    // Offers shorter wordings and several places around the dot, because the dot moves with the
    // sliders and can come close to the curve, a line or the edge.
    labels.put(
      [`you: ${saved} d / AED ${money(cost)}`, `${saved} d / AED ${money(cost)}`, 'you'],
      [
        [x(saved) + 10, y(cost) - 8],
        [x(saved) - 10, y(cost) - 6, 'right'],
        [x(saved) + 8, y(cost) - 28],
        [x(saved) + 10, y(cost) + 16],
        [x(saved), y(cost) - 12, 'center'],
        [x(saved), y(cost) + 20, 'center'],
      ],
      C['amb-text'],
      monoFont(11, 'bold'),
    );
    labels.put('AED 350k', [[x(0) + 6, y(target.budget) - 5]], C.grn);
    labels.put(['parallel path becomes critical', 'limit'], [[x(parallelFloat) + 8, 13, 'center']], C.red);
  };
}
