/*
 * Turns five delay events, each with its days, its party and its place on or off the critical
 * path, into days of extension, days that are paid for, and two sums of money. The control values
 * go through `work`, and the tiles, advice and chart draw on the resulting `Figures` alone. Two
 * sums hold among them: `total` is `eot` plus `nonExcusable`, and `eot` is `compensable` plus
 * `timeOnly`.
 */
import { sum } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { dayRates } from '../../content/cases';
import { Callout } from '../../pieces/callout';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { money } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { number, range, select } from '../kit/controls';
import { bar, dashedLine, displayFont, monoFont, scale, tx, txFitting } from '../kit/drawing';
import { legend } from '../kit/labels';

/**
 * Decides what a driving day earns: time and money for the employer's, time alone for a neutral
 * one, and neither for the contractor's.
 */
type Party = 'Employer' | 'Contractor' | 'Neutral';

/**
 * The party reaches only the label here. `work` assigns the parties again in its own list, so a
 * change to one needs the same change in the other.
 */
const daysOf = (event: string, party: Party, days: number) => range(`${event} — ${party} (days)`, 0, 90, 1, days);
const pathOf = (event: string) =>
  select(`${event} on the critical path?`, { yes: 'Yes — driving completion', no: 'No — has float' });

interface Figures {
  /** Days that drove completion, by who answers for them. */
  employer: number;
  /**
   * Contractor days on the critical path, the basis of `damages`. The overlap is not among them.
   */
  nonExcusable: number;
  neutral: number;
  /**
   * Days of any party's events that have float. They are not part of `total`.
   */
  offPath: number;
  /** Employer days beneath which the contractor was late as well. */
  overlap: number;
  total: number;
  eot: number;
  compensable: number;
  /**
   * Neutral days plus the overlap: they extend the time but carry no prolongation cost.
   */
  timeOnly: number;
  /** In AED. */
  prolongation: number;
  damages: number;
}

export const eot = calculator({
  t: 'EOT entitlement calculator',
  tag: 'time · money · residual LD exposure',
  controls: {
    days1: daysOf('DE-01', 'Employer', 62),
    path1: pathOf('DE-01'),
    days2: daysOf('DE-02', 'Contractor', 40),
    path2: pathOf('DE-02'),
    days3: daysOf('DE-03', 'Neutral', 18),
    path3: pathOf('DE-03'),
    days4: daysOf('DE-04', 'Employer', 55),
    path4: pathOf('DE-04'),
    days5: daysOf('DE-05', 'Contractor', 34),
    path5: pathOf('DE-05'),
    overlap: range('Concurrency overlap (days)', 0, 117, 1, 28),
    damagesRate: number('LD rate (AED/day)', dayRates.damages, 5000),
    prolongationRate: number('Prolongation rate (AED/day)', dayRates.prolongation, 1000),
  },
  columns: 3,
  note: 'DE-02 and DE-05 are the days on which the contractor alone drove completion. The overlap is further contractor delay, hidden beneath the employer’s days.',
  // With the opening values, the employer has 62 + 55 = 117 driving days, the neutral event 18 and
  // the contractor 40 + 34 = 74. That makes a total of 209 and an extension of 135. An overlap of
  // 28 leaves 117 − 28 = 89 days with money and 18 + 28 = 46 with time only.
  work(set): Figures {
    const events: [party: Party, days: number, path: 'yes' | 'no'][] = [
      ['Employer', set.days1, set.path1],
      ['Contractor', set.days2, set.path2],
      ['Neutral', set.days3, set.path3],
      ['Employer', set.days4, set.path4],
      ['Contractor', set.days5, set.path5],
    ];
    // An event with float counts as 0 days here, whoever caused it; its days turn up in `offPath`
    // instead.
    const driving = (by: Party) =>
      sum(events.map(([party, days, path]) => (party === by && path === 'yes' ? days : 0)));
    const employer = driving('Employer');
    const neutral = driving('Neutral');
    const nonExcusable = driving('Contractor');
    // Contractor delay can only lie beneath employer days that exist. With DE-01 off the path, 55
    // of them are left, and a slider at 117 would otherwise give 55 − 117 = −62 compensable days.
    const overlap = Math.min(set.overlap, employer);
    const compensable = employer - overlap;
    // The overlap only moves days from `compensable` to `timeOnly`; `eot` does not depend on it. A
    // negative rate counts as 0, so neither sum of money can fall below zero.
    return {
      employer,
      nonExcusable,
      neutral,
      offPath: sum(events.map(([, days, path]) => (path === 'no' ? days : 0))),
      overlap,
      total: employer + nonExcusable + neutral,
      eot: employer + neutral,
      compensable,
      timeOnly: neutral + overlap,
      prolongation: compensable * Math.max(0, set.prolongationRate),
      damages: nonExcusable * Math.max(0, set.damagesRate),
    };
  },
  chal: {
    text: 'First take the neutral event DE-03 off the critical path. Then set the concurrency overlap so that the contractor keeps all 117 days of extension and is paid for only 75 of them.',
    // Without the 18 neutral days the extension is 117, and 117 − 42 = 75, so an overlap of 42
    // solves it.
    test: ({ eot, compensable }) => eot === 117 && compensable === 75,
  },
  Result: (figures) => {
    const { employer, nonExcusable, offPath, total, eot, compensable, timeOnly, prolongation, damages } = figures;
    // Only the money is netted, never the days. It is below zero when the damages outweigh the
    // prolongation cost; the tile then writes the sign itself and formats the absolute amount.
    const net = prolongation - damages;
    return (
      <>
        <Tiles>
          <Kpi k="Total delay" v={`${total} d`} sub="to completion" />
          <Kpi k="EOT awarded" v={`${eot} d`} sub="employer + neutral" tone="good" />
          <Kpi k="Compensable" v={`${compensable} d`} sub="time AND money" tone="good" />
          <Kpi k="Time only" v={`${timeOnly} d`} sub="neutral + concurrent" tone="warn" />
          <Kpi k="Non-excusable" v={`${nonExcusable} d`} sub="contractor risk" tone="bad" />
          <Kpi k="Off the critical path" v={`${offPath} d`} sub="no entitlement at all" />
        </Tiles>
        <Tiles>
          <Kpi k="Prolongation" v={`AED ${money(prolongation)}`} sub={`${compensable} d × rate`} tone="good" />
          <Kpi
            k="LD exposure"
            v={`AED ${money(damages)}`}
            sub={`${nonExcusable} d × rate`}
            tone={damages > 0 ? 'bad' : 'good'}
          />
          <Kpi
            k="Net position"
            v={`${net >= 0 ? '+' : '−'}AED ${money(Math.abs(net))}`}
            tone={net >= 0 ? 'good' : 'bad'}
          />
        </Tiles>
        <Concurrency {...figures} />
        {offPath > 0 && (
          <Advice
            kind="no"
            lead={`${counted(offPath, 'day')} ${offPath === 1 ? 'sits' : 'sit'} off the critical path and ${offPath === 1 ? 'earns' : 'earn'} nothing.`}
          >
            An event on a chain with float did not delay completion. There is nothing to claim, and nothing for the
            other side’s delay to be concurrent with. Most asserted concurrency ends here, at the question what was
            critical.
          </Advice>
        )}
        <Callout kind="tip" title="Do not net the two sides">
          <p>
            {nonExcusable > 0 && employer > 0 ? (
              <>
                The contractor caused {counted(nonExcusable, 'day')} and the employer {employer}. The extension is{' '}
                <b>{counted(eot, 'day')}</b>, not {`${employer - nonExcusable}`.replace('-', '−')}. Contractor delay
                does not cancel employer delay. It earns no relief of its own, and it shows as the{' '}
                {counted(nonExcusable, 'day')} for which liquidated damages still fall due.
              </>
            ) : (
              <>
                {eot > 0 && (
                  <>
                    The extension is <b>{counted(eot, 'day')}</b>, and no contractor event shortens it.{' '}
                  </>
                )}
                Contractor delay does not cancel employer delay; it adds days of its own, for which liquidated damages
                fall due.
              </>
            )}
          </p>
        </Callout>
        <Chart
          ratio={0.26}
          label="Stacked bar showing days of delay split into compensable, time-only and non-excusable"
          draw={drawDays(figures)}
        />
      </>
    );
  },
});

/** What the overlap does to the time and to the money. */
function Concurrency({ employer, neutral, overlap, eot, compensable }: Figures) {
  // The overlap is already capped at the employer's days, so there is at least one employer day in
  // this branch. When it covers all of them, `compensable` is 0 and the second wording applies.
  if (overlap > 0) {
    return (
      <Advice kind="hint" lead="Concurrency separates time from money.">
        <b>
          The contractor still gets its full extension of {counted(eot, 'day')}.{' '}
          {compensable > 0
            ? `But on ${overlap} of the ${employer} employer days it was late as well, so ${overlap === 1 ? 'that day carries' : 'those days carry'} no prolongation cost. Money is paid for ${counted(compensable, 'day')} only.`
            : 'But whenever the employer held up completion, it was late as well, so no money is paid.'}
        </b>
      </Advice>
    );
  }
  // An overlap of 0 has two causes: the slider stands at 0, or no employer event is on the
  // critical path and the cap has removed it. The wording tells them apart by `employer`.
  return (
    <Advice kind="ok" lead="No concurrency asserted.">
      <b>
        {employer > 0
          ? `Both time and money are due for ${counted(employer, 'employer day')}.`
          : 'No employer event drives completion, so nothing can overlap with one and no money is due.'}
        {neutral > 0 && ` Time alone is due for ${counted(neutral, 'neutral day')}.`}
      </b>
    </Advice>
  );
}

/**
 * Binds the figures and returns the drawing function, which takes its measurements from the width
 * and height it is given.
 */
function drawDays({ total, offPath, eot, compensable, timeOnly, nonExcusable }: Figures): Draw {
  return (g, w, ht) => {
    const edges = { left: 12, right: w - 12 };
    // The axis covers the days off the path as well, so all segments fit. The minimum of 1 keeps
    // the scale from having no extent when every event is set to 0 days.
    const x = scale(0, Math.max(1, total + offPath), edges.left, edges.right);
    // The order carries meaning: the first two segments add up to `eot`, so the dashed line drawn
    // at `x(eot)` falls on the border after them. With the opening values they end at 89 and 135,
    // and the non-excusable days run on to 209. Parts without days are dropped from both bar and
    // legend.
    const segments = [
      { name: 'compensable', days: compensable, col: C.grn },
      { name: 'time only', days: timeOnly, col: C.amb },
      { name: 'non-excusable', days: nonExcusable, col: C.red },
      { name: 'no entitlement', days: offPath, col: '#B9C7D4' },
    ].filter(({ days }) => days > 0);
    tx(g, `Total delay to completion: ${counted(total, 'day')}`, edges.left, 18, C.navy, displayFont(12));

    // On a phone, each entry of the legend takes a row.
    const legendTop = ht - 14 * (w < 560 ? segments.length : 1);
    const top = 30;
    // Keeps 32 pixels between bar and legend, because the EOT label is written 19 pixels below the
    // bar.
    const height = Math.min(0.6 * ht, legendTop - top - 32);
    let start = 0;
    for (const { name, days, col } of segments) {
      // One pixel less than the days take up, which leaves a thin gap before the next segment.
      const width = x(start + days) - x(start) - 1;
      bar(g, x(start), top, width, height, col);
      const textCol = name === 'no entitlement' || name === 'time only' ? C.ink : '#fff';
      // A long and a short wording are offered for the segment, with 6 pixels kept free on either
      // side.
      const texts = [`${name} ${days}d`, `${days}d`];
      txFitting(g, texts, x(start) + width / 2, top + height / 2 + 4, width - 12, textCol, monoFont(11, 'bold'));
      start += days;
    }
    dashedLine(g, [x(eot), top - 5], [x(eot), top + height + 7], C.navy, 2);
    tx(g, `EOT ${eot} d`, x(eot), top + height + 19, C.navy, monoFont(11, 'bold'), 'center');
    const entries = segments.map(({ name, days, col }) => ({ text: `${name} ${days}d`, col }));
    legend(g, entries, { ...edges, y: legendTop + 4 });
  };
}
