/*
 * Turns three-point estimates for three activities in a row into a duration and a spread for the
 * whole path, and shows how far a plain sum of the SDs would miss that spread. work sends the
 * values of each activity through estimate, which puts them in order, and then adds durations and
 * variances. The resulting Figures feed both the challenge and Result. Result passes the estimates
 * to drawBells, which gets one curve per activity from bell, and the whole Figures to band for the
 * ranges in the advice.
 */
import { sum } from '../../../src/basics/numbers';
import { bayInstallation } from '../../content/cases';
import { C } from '../../pieces/colors';
import { sampled } from '../../pieces/curves';
import { DataTable } from '../../pieces/data-table';
import { Kpi, Tiles } from '../../pieces/kpi';
import { num } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { axes, dashedLine, monoFont, type Point, poly, scale, tx } from '../kit/drawing';

/**
 * One name per activity, by place. It serves as the CSS variable in the table, the key into C in
 * the chart and the React key of the row, so a fourth estimate would need a fourth name here.
 */
const colors = ['teal', 'grn', 'vio'] as const;

interface Estimate {
  o: number;
  m: number;
  p: number;
  te: number;
  sd: number;
  /** Whether the values were out of order. */
  isClamped: boolean;
}

interface Figures {
  estimates: Estimate[];
  /**
   * te1 and sd1 belong to activity 1 alone, because the challenge is judged by them; the fields
   * below are for the path.
   */
  te1: number;
  sd1: number;
  te: number;
  variance: number;
  sd: number;
  /**
   * The plain sum of the SDs. It equals sd as long as no more than one activity has a spread.
   */
  addedSds: number;
}

export const pert = calculator({
  t: 'PERT calculator',
  tag: 'te · SD · variances add, not SDs',
  controls: {
    o1: range('Act 1 — Optimistic', 1, 60, 1, bayInstallation.optimistic),
    m1: range('Act 1 — Most likely', 1, 80, 1, bayInstallation.likely),
    p1: range('Act 1 — Pessimistic', 1, 120, 1, bayInstallation.pessimistic),
    o2: range('Act 2 — Optimistic', 1, 60, 1, 11),
    m2: range('Act 2 — Most likely', 1, 80, 1, 15),
    p2: range('Act 2 — Pessimistic', 1, 120, 1, 23),
    o3: range('Act 3 — Optimistic', 1, 60, 1, 24),
    m3: range('Act 3 — Most likely', 1, 80, 1, 29),
    p3: range('Act 3 — Pessimistic', 1, 120, 1, 54),
  },
  columns: 3,
  work({ o1, m1, p1, o2, m2, p2, o3, m3, p3 }): Figures {
    const estimates = [estimate(o1, m1, p1), estimate(o2, m2, p2), estimate(o3, m3, p3)];
    // The root is taken once, after adding. SDs of 4, 2 and 5 give 16 + 4 + 25 = 45 and so a path
    // SD of 6.71, where the plain sum gives 11.
    const variance = sum(estimates.map(({ sd }) => sd ** 2));
    return {
      estimates,
      te1: estimates[0].te,
      sd1: estimates[0].sd,
      te: sum(estimates.map(({ te }) => te)),
      variance,
      sd: Math.sqrt(variance),
      addedSds: sum(estimates.map(({ sd }) => sd)),
    };
  },
  chal: {
    text: 'Set the optimistic, most likely and pessimistic values of activity 1 so that its te is exactly 30 days and its standard deviation exactly 4 days.',
    // Whole days move te and SD in steps of 1/6, so 0.05 forgives lost fractions but no wrong
    // entry. Values of 18, 30 and 42 pass: 180 / 6 = 30 and 24 / 6 = 4.
    test: ({ te1, sd1 }) => Math.abs(te1 - 30) < 0.05 && Math.abs(sd1 - 4) < 0.05,
  },
  Result: (figures) => {
    const { estimates, te, variance, sd, addedSds } = figures;
    const areSeveralOpen = estimates.filter((one) => one.sd > 0).length > 1;
    // With no spread at all this divides 0 by 0, so the text may be shown only where
    // areSeveralOpen holds. For 11 against 6.708 it reads 64%.
    const overstated = `${num((addedSds / sd - 1) * 100, 0)}%`;
    return (
      <>
        <Chart
          ratio={0.3}
          label="Beta distribution curves for three activities with expected duration marked"
          draw={drawBells(estimates)}
        />
        <Tiles>
          <Kpi k="Path te" v={`${num(te)} d`} sub="durations DO add" tone="good" />
          <Kpi k="Path variance" v={num(variance)} sub="Σ of variances" />
          <Kpi k="Path SD" v={`${num(sd)} d`} sub="√(Σ variances)" tone="good" />
          {areSeveralOpen ? (
            <Kpi k="If you added SDs" v={`${num(addedSds)} d`} sub={`WRONG — overstates by ${overstated}`} tone="bad" />
          ) : (
            <Kpi k="If you added SDs" v={`${num(addedSds)} d`} sub="nothing to add" />
          )}
        </Tiles>
        <DataTable head={['Act', 'O', 'M', 'P', 'te', 'SD', 'Variance']} label="The three estimates">
          {estimates.map((one, place) => (
            <tr key={colors[place]}>
              <td style={{ color: `var(--${colors[place]})` }}>
                <b>{place + 1}</b>
              </td>
              <td>{one.o}</td>
              <td>{one.m}</td>
              <td>{one.p}</td>
              <td>
                <b>{num(one.te)}</b>
              </td>
              <td>{num(one.sd, 3)}</td>
              <td>{num(one.sd ** 2, 3)}</td>
            </tr>
          ))}
        </DataTable>
        {sd > 0 ? (
          <Advice kind="ok" lead="Confidence ranges on the path.">
            The path takes {num(te, 1)} days, with a standard deviation of {num(sd)}. About 68% of outcomes lie within
            one SD of that, from {band(figures, 1)}, and about 95% within two, from {band(figures, 2)}. This takes the
            path as roughly normal, which is fair once several activities follow each other.
          </Advice>
        ) : (
          <Advice kind="hint" lead="No estimate has a range.">
            With three equal values, each activity claims to know its duration to the day. Ask what could go well and
            what could go wrong, and give each a best and a worst case.
          </Advice>
        )}
        {areSeveralOpen && (
          <Advice kind="no" lead="Variances add. Standard deviations do not.">
            Added up, the SDs come to {num(addedSds)} days; the path has {num(sd)}. That overstates the spread by{' '}
            {overstated}. Whoever adds them assumes that every activity goes wrong at once. On site, one runs long while
            another runs short, and part of it evens out.
          </Advice>
        )}
        {estimates.some(({ isClamped }) => isClamped) && (
          <Advice kind="hint" lead="Values clamped.">
            A three-point estimate needs O ≤ M ≤ P. Yours are out of order, so the calculation used the values in the
            table.
          </Advice>
        )}
      </>
    );
  },
});

/** So many standard deviations around the expected duration, as far as the estimates allow it. */
function band({ estimates, te, sd }: Figures, sds: number): string {
  // The path can't be shorter than all optimistic values together, nor longer than all pessimistic
  // ones. With 9, 9, 90 for one activity and 9 throughout for the others, te is 40.5 and the SD
  // 13.5: two SDs down would be 13.5 days, but the optimistic sum holds it at 27.
  const least = Math.max(te - sds * sd, sum(estimates.map(({ o }) => o)));
  const most = Math.min(te + sds * sd, sum(estimates.map(({ p }) => p)));
  return `${num(least, 1)} to ${num(most, 1)} days`;
}

/** The expected duration and the spread of an activity. A value below the one before it counts as that one. */
function estimate(o: number, likely: number, pessimistic: number): Estimate {
  // The order counts: p is measured against the m already raised. From 40, 24, 30 first m becomes
  // 40, then p, which leaves an SD of 0. Since o ≤ m ≤ p holds afterwards, the SD can't be
  // negative.
  const m = Math.max(o, likely);
  const p = Math.max(m, pessimistic);
  return { o, m, p, te: (o + 4 * m + p) / 6, sd: (p - o) / 6, isClamped: likely < o || pessimistic < m };
}

function drawBells(estimates: Estimate[]): Draw {
  return (g, w, ht) => {
    const pad = { l: 14, r: 14, t: 26, b: 34 };
    const bottom = ht - pad.b;
    const low = Math.min(...estimates.map(({ o }) => o)) - 4;
    const high = Math.max(...estimates.map(({ p }) => p)) + 4;
    const x = scale(low, high, pad.l, w - pad.r);
    const y = scale(0, 1, bottom, bottom - 0.86 * (bottom - pad.t));
    const bells = estimates.map((one) => bell(one).map(([day, height]): Point => [x(day), y(height)]));
    for (const [place, points] of bells.entries()) {
      // The curve doesn't come down to 0 at its ends, so the filled shape needs two corners on the
      // base line. They run from right to left, continuing from the last point, or the outline
      // would cross itself.
      const ends: Point[] = [
        [points[points.length - 1][0], bottom],
        [points[0][0], bottom],
      ];
      const color = C[colors[place]];
      // The two digits added to the colour are its opacity, which works only if C holds colours as
      // six hex digits.
      poly(g, [...points, ...ends], null, 0, `${color}22`);
      poly(g, points, color);
    }
    // A second loop, so that no filled bell covers the line or label of an earlier activity. Each
    // label sits 12 pixels lower than the last, which keeps them apart when durations are close.
    for (const [place, { te }] of estimates.entries()) {
      const color = C[colors[place]];
      dashedLine(g, [x(te), bottom], [x(te), y(1)], color);
      tx(g, `te ${num(te, 1)}`, x(te), 12 + 12 * place, color, monoFont(11, 'bold'), 'center');
    }
    axes(g, w, ht, pad, 'duration (days) →');
    // Where ten days take up less than 26 pixels, only every twentieth day is labelled.
    const step = x(10) - x(0) < 26 ? 20 : 10;
    for (let day = Math.ceil(low / step) * step; day <= high; day += step) {
      tx(g, `${day}`, x(day), bottom + 13, C.mute, monoFont(11), 'center');
    }
  };
}

/** A bell from the least to the most days, as high as 1. */
function bell({ o, p, te, sd }: Estimate): Point[] {
  const points = sampled(60, (at): Point => {
    const day = o + at * (p - o);
    // A normal curve around te, cut off at o and p. Without a spread, day equals te and the SD is
    // 0; dividing by 1 instead gives a height of 1 rather than NaN.
    return [day, Math.exp(-(((day - te) / (sd || 1)) ** 2) / 2)];
  });
  // The samples need not hit te itself, so the highest of them is scaled to 1 to give the bells
  // equal height.
  const highest = Math.max(...points.map(([, height]) => height));
  return points.map(([day, height]) => [day, height / highest]);
}
