/*
 * Judges a project by four typed amounts: budget, planned value, earned value and actual cost.
 * work derives the indices, three forecasts and a verdict on recovery, and marks figures that
 * contradict each other with a flaw. Judgement picks the advice in a fixed order: a flaw silences
 * everything else, finished work gets its outcome, and the rest gets a quadrant and a recovery
 * verdict. A quotient without a divisor travels as NaN through all of this, so code that compares
 * or draws has to allow for it.
 */
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { num, numBeside, signed } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { number } from '../kit/controls';
import { dashedLine, monoFont, scale, trackBar, tx } from '../kit/drawing';

/** How far the rest of the work may have to outdo what the team has shown before nobody should promise it. */
const gapAtMost = 0.1;

/** What has no divisor is not a number. */
interface Figures {
  bac: number;
  pv: number;
  ev: number;
  ac: number;
  spi: number;
  cpi: number;
  /**
   * The three forecasts differ in how the remaining work goes: as budgeted, at the CPI so far, or
   * at CPI times SPI. For 180, 98, 84 and 96 they come to 192, 205.7 and 224.
   */
  eacOneOff: number;
  eac: number;
  eacPessimistic: number;
  /**
   * The efficiency that the remaining work needs to end on budget: work left divided by money
   * left. NaN when either is used up.
   */
  tcpi: number;
  /** Why there is nothing to judge: no project has such figures. */
  flaw: string | null;
  recovery: 'plausible' | 'unrealistic' | 'budget spent' | 'done' | 'unknown';
}

export const evm = calculator({
  t: 'Earned value lab',
  tag: 'indices · variances · three EACs · TCPI',
  controls: {
    bac: number('BAC', 180, 1, 1),
    pv: number('PV', 98, 1),
    ev: number('EV', 84, 1),
    ac: number('AC', 96, 1),
  },
  note: 'Any unit will do, as long as all four have the same; read them as AED million if you like. Everything below follows as you type.',
  work({ bac, pv, ev, ac }): Figures {
    const spi = ratio(ev, pv);
    const cpi = ratio(ev, ac);
    const isDone = ev === bac;
    const isSpent = ac >= bac;
    // Finished work needs no efficiency, and a spent budget would make the divisor 0 or negative.
    // For the opening values it is 96 / 84 = 1.143.
    const tcpi = isDone || isSpent ? Number.NaN : ratio(bac - ev, bac - ac);
    return {
      bac,
      pv,
      ev,
      ac,
      spi,
      cpi,
      eacOneOff: ac + bac - ev,
      eac: ratio(bac, cpi),
      eacPessimistic: ac + ratio(bac - ev, cpi * spi),
      tcpi,
      flaw: flawOf({ bac, pv, ev, ac }),
      recovery: isDone ? 'done' : isSpent ? 'budget spent' : recoveryBy(tcpi - cpi),
    };
  },
  chal: {
    text: 'Enter BAC 250, PV 100 and AC 96. Then find the EV that makes CPI exactly 1.00.',
    test: ({ bac, pv, ev, ac }) => bac === 250 && pv === 100 && ac === 96 && Math.abs(ev - 96) < 0.51,
  },
  Result: (figures) => {
    const { bac, pv, ev, ac, spi, cpi, eacOneOff, eac, eacPessimistic, tcpi, flaw, recovery } = figures;
    const isLost = recovery === 'unrealistic' || recovery === 'budget spent';
    // With a flaw the tiles stay without a verdict, since their figures rest on amounts that can't
    // all be true.
    const tone = (isGood: boolean) => (flaw ? undefined : isGood ? 'good' : 'bad');
    return (
      <>
        <Tiles>
          <Kpi k="SPI" v={numBeside(1, spi, 3)} sub="EV ÷ PV — schedule" tone={tone(spi >= 1)} />
          <Kpi k="CPI" v={numBeside(1, cpi, 3)} sub="EV ÷ AC — cost" tone={tone(cpi >= 1)} />
          <Kpi k="SV" v={signed(ev - pv, 1)} sub="EV − PV" tone={tone(ev >= pv)} />
          <Kpi k="CV" v={signed(ev - ac, 1)} sub="EV − AC" tone={tone(ev >= ac)} />
        </Tiles>
        <Tiles>
          <Kpi k="EAC — one-off" v={num(eacOneOff, 1)} sub="AC + (BAC − EV)" />
          <Kpi k="EAC — standard" v={num(eac, 1)} sub="BAC ÷ CPI" tone="warn" />
          <Kpi k="EAC — pessimistic" v={num(eacPessimistic, 1)} sub="AC + (BAC−EV) / (CPI×SPI)" />
          <Kpi k="ETC" v={num(eac - ac, 1)} sub="EAC − AC" />
          <Kpi k="VAC" v={signed(bac - eac, 1)} sub="BAC − EAC" tone={tone(bac >= eac)} />
          <Kpi k="TCPI" v={num(tcpi, 3)} sub="to recover BAC" tone={tone(!isLost)} />
        </Tiles>
        <Judgement {...figures} />
        <Chart
          ratio={0.3}
          label="Bar comparison of planned value, earned value and actual cost against budget at completion"
          draw={drawBars(figures)}
        />
      </>
    );
  },
});

function ratio(value: number, by: number): number {
  // Dividing by 0 would give Infinity, which compares as a very good index; NaN fails every
  // comparison. A NaN in either place also comes out as NaN.
  return by === 0 ? Number.NaN : value / by;
}

function flawOf({ bac, pv, ev, ac }: Pick<Figures, 'bac' | 'pv' | 'ev' | 'ac'>): string | null {
  // The first flaw found is the one reported, with negative amounts ahead of the rest. The missing
  // budget comes before the comparisons, or any EV would seem to exceed it. An AC above BAC is no
  // flaw, because work can overspend.
  const negative = Object.entries({ BAC: bac, PV: pv, EV: ev, AC: ac }).find(([, value]) => value < 0);
  if (negative) return `${negative[0]} is below 0.`;
  if (bac === 0) return 'There is no BAC yet.';
  if (ev > bac) return 'EV exceeds BAC.';
  return pv > bac ? 'PV exceeds BAC.' : null;
}

function recoveryBy(gap: number): Figures['recovery'] {
  // NaN has to be caught here: it would fail the comparison below and come out as plausible. It
  // arises when AC is 0 and there is no CPI.
  if (Number.isNaN(gap)) return 'unknown';
  // What a computer loses in fractions must not turn a gap at the very limit.
  return gap > gapAtMost + 1e-9 ? 'unrealistic' : 'plausible';
}

/** What the figures say about the works, as far as they say anything. */
function Judgement(figures: Figures) {
  const { flaw, recovery } = figures;
  if (flaw) {
    return (
      <Advice kind="hint" lead={flaw}>
        BAC is the budget of all the work. PV and EV can reach it but not exceed it, and no figure is below 0. Until the
        four agree, the indices mean nothing.
      </Advice>
    );
  }
  if (recovery === 'done') return <Outcome {...figures} />;
  return (
    <>
      <Quadrant {...figures} />
      <Recovery {...figures} />
    </>
  );
}

/** What finished work has cost. */
function Outcome({ bac, ac }: Figures) {
  // EV equals BAC here, so the distance between AC and BAC is the final result: 96 against 180 is
  // 84.0 less.
  const difference = numBeside(0, Math.abs(bac - ac), 1);
  const comparison = ac === bac ? 'exactly its budget' : `${difference} ${ac < bac ? 'less' : 'more'} than its budget`;
  return (
    <Advice kind={ac <= bac ? 'ok' : 'no'} lead="All the work is done.">
      It has cost {numBeside(bac, ac, 1)}, {comparison} of {num(bac, 1)}.
    </Advice>
  );
}

/** Which of the four states the works are in, and what to look at first. */
function Quadrant({ spi, cpi }: Figures) {
  // Without PV or AC one of the indices is missing, and the comparisons below would take it for
  // behind or over budget.
  if (Number.isNaN(spi) || Number.isNaN(cpi)) return null;
  const time = spi === 1 ? 'On time' : spi > 1 ? 'Ahead' : 'Behind';
  const cost = cpi === 1 ? 'on budget' : cpi > 1 ? 'under budget' : 'over budget';
  if (spi >= 1 && cpi >= 1) {
    return (
      <Advice kind="ok" lead={`Quadrant: ${time} and ${cost}.`}>
        Check the progress claim before you pass on the good news. A percentage that somebody has rounded up looks
        exactly like this.
      </Advice>
    );
  }
  // The case where both indices reach 1 has returned above, so from here a good CPI implies a late
  // project, and a good SPI further down implies an overspent one.
  if (cpi >= 1) {
    return (
      <Advice kind="hint" lead={`Quadrant: ${time} but ${cost}.`}>
        The work costs no more than it should; there is just too little of it. Count heads first: the site is probably
        short of people. Add some, and see that the CPI holds. No other quadrant is as easy to repair.
      </Advice>
    );
  }
  if (spi >= 1) {
    return (
      <Advice kind="hint" lead={`Quadrant: ${time} but ${cost}.`}>
        You are buying the time: overtime, a second crew, panels sent by air. If somebody decided that, fine. If nobody
        did, find out who is signing the timesheets.
      </Advice>
    );
  }
  return (
    <Advice kind="no" lead="Quadrant: Behind AND over budget.">
      More people will not cure this one, because each hour produces too little. Look for rework, for disruption, and
      for an estimate that nobody could have met. Find the cause before you forecast anything.
    </Advice>
  );
}

/** Whether the budget can still be met. */
function Recovery({ recovery, bac, ac, cpi, tcpi }: Figures) {
  if (recovery === 'unknown') return null;
  if (recovery === 'plausible') {
    return (
      <Advice kind="ok" lead="Recovery to budget is plausible.">
        The rest of the work needs a TCPI of {num(tcpi, 3)}. The team has shown a CPI of {num(cpi, 3)}, so that is
        within its reach.
      </Advice>
    );
  }
  // Only a spent budget and an unrealistic gap are left: Judgement has already dealt with finished
  // work.
  return (
    <Advice kind="no" lead="Recovery to budget is not realistic.">
      {recovery === 'budget spent' ? (
        <>
          The budget of {num(bac, 1)} is spent: the actual cost stands at {num(ac, 1)}. Whatever is still to be done
          comes on top, and no efficiency brings it back. Ask for a new budget now.
        </>
      ) : (
        <>
          The rest of the work needs a TCPI of {num(tcpi, 3)}. The team has shown a CPI of {num(cpi, 3)}, a gap of{' '}
          {numBeside(gapAtMost, tcpi - cpi, 3)}. Above roughly 0.10 it would have to do better than it ever has, every
          day until the end. Say so early, while the client can still choose what to do about it.
        </>
      )}
    </Advice>
  );
}

function drawBars({ bac, pv, ev, ac, eac }: Figures): Draw {
  return (g, w, ht) => {
    // measureText uses the font set at that moment, so the font comes first. The widest figure
    // then fixes the right margin, so that a figure beside the longest bar still fits.
    g.font = monoFont(11, 'bold');
    const widestValue = Math.max(...[bac, pv, ev, ac].map((value) => g.measureText(num(value, 1)).width));
    const pad = { l: 40, r: widestValue + 10, t: 12, b: 22 };
    const right = w - pad.r;
    const bottom = ht - pad.b;
    // The forecast belongs in the maximum, or its line could leave the chart. A NaN would spoil
    // Math.max and counts as 0; if every amount is 0, the scale ends at 1 so that no share divides
    // by 0.
    const most = 1.1 * Math.max(bac, pv, ev, ac, eac || 0) || 1;
    // Four rows and 0.4 of a row below them, where the forecast line runs on towards its label.
    const step = (bottom - pad.t) / 4.4;
    const rows: [label: string, value: number, col: string, textCol?: string][] = [
      ['PV', pv, C.navy],
      ['EV', ev, C.grn],
      ['AC', ac, C.red],
      ['BAC', bac, '#9AA9B6', C.mute],
    ];
    const x = scale(0, most, pad.l, right);
    const height = 0.7 * step;
    for (const [place, [label, value, col, textCol = col]] of rows.entries()) {
      const y = pad.t + place * step;
      const track = { left: pad.l, right, y, height };
      trackBar(g, track, { label, share: value / most, text: num(value, 1), col, textCol, isTextAtBar: true });
      // The line of the forecast passes behind the figures.
      const isHidden = x(eac) > x(value) && x(eac) < x(value) + widestValue + 8;
      if (eac > 0) dashedLine(g, [x(eac), isHidden ? y + height : y], [x(eac), y + step], C.amb, 2);
    }
    // Written as a negation so that NaN leaves here too; eac <= 0 would let it pass.
    if (!(eac > 0)) return;
    dashedLine(g, [x(eac), pad.t + 4 * step], [x(eac), bottom], C.amb, 2);
    tx(g, `EAC ${num(eac, 1)}`, x(eac), ht - 8, C['amb-text'], monoFont(11, 'bold'), 'center');
  };
}
