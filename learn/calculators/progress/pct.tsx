/*
 * Compares three ways to state progress for one activity: by time elapsed, by work judged done and
 * by units placed. The slider values go through work, which caps the time and the units at 100%
 * and projects the remaining days in two ways. Result shows the figures as tiles, passes them to
 * Gap for the advice in words and to drawMeasures for the bars. The challenge and Gap share one
 * threshold, so the warning appears exactly when the challenge is met.
 */
import { roundTo } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { Callout } from '../../pieces/callout';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { num, numBeside } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { trackBar } from '../kit/drawing';

/** So many points ahead of the work, the calendar is what a reviewer looks for. */
const suspiciousGap = 25;

interface Figures {
  /** The three measures, in per cent. */
  dur: number;
  /**
   * Taken from the slider as it is, since physical progress is entered and not worked out.
   */
  phys: number;
  units: number;
  /** Days left if the original duration still holds. */
  linear: number;
  /** Days left at the rate achieved so far; endless when nothing has been achieved. */
  judged: number;
}

export const pct = calculator({
  t: 'Percent complete simulator',
  tag: 'duration · physical · units',
  controls: {
    original: range('Original duration (d)', 10, 120, 5, 60),
    elapsed: range('Days elapsed', 0, 120, 1, 36),
    physical: range('Physical % (entered)', 0, 100, 1, 25),
    budgeted: range('Budgeted units', 100, 10_000, 100, 4000),
    placed: range('Actual units placed', 0, 10_000, 100, 1000),
  },
  work({ original, elapsed, physical, budgeted, placed }): Figures {
    // Days past the original duration do not count here, which keeps dur at 100 or below and
    // linear at 0 or above. Inside work this name hides the imported counted, which Gap uses.
    const counted = Math.min(elapsed, original);
    // Divides by all elapsed days, not the capped ones, so an overrun lowers the rate: 50% after
    // 120 days leaves 120 more, although the original duration was 60. On day 0 the rate is set to
    // 0 to avoid dividing by zero, and judged becomes endless.
    const rate = elapsed > 0 ? physical / elapsed : 0;
    return {
      dur: (counted / original) * 100,
      phys: physical,
      units: (Math.min(placed, budgeted) / budgeted) * 100,
      linear: original - counted,
      judged: rate > 0 ? (100 - physical) / rate : Number.POSITIVE_INFINITY,
    };
  },
  chal: {
    text: 'Create the case that a reviewer looks for: duration percent ahead of physical percent by 25 points or more.',
    test: ({ dur, phys }) => dur - phys >= suspiciousGap,
  },
  Result: (figures) => {
    const { dur, phys, units, linear, judged } = figures;
    return (
      <>
        <Tiles>
          <Kpi k="Duration %" v={`${numBeside(phys + suspiciousGap, dur, 1)}%`} sub="elapsed ÷ original" tone="warn" />
          <Kpi k="Physical %" v={`${num(phys, 1)}%`} sub="against rule of credit" tone="good" />
          <Kpi k="Units %" v={`${num(units, 1)}%`} sub="actual ÷ budgeted" />
          <Kpi k="Rem. dur (linear)" v={`${linear} d`} sub="software default" tone="warn" />
          <Kpi
            k="Rem. dur (judged)"
            v={Number.isFinite(judged) ? `${roundTo(judged, 0)} d` : '—'}
            sub="at achieved rate"
            tone="bad"
          />
        </Tiles>
        <Gap {...figures} />
        <Callout kind="warn" title="Two facts about P6">
          <p>
            On the physical percent complete type, P6 does not work out the actual units: somebody enters the progress
            by hand. And a physical percent does not move the forecast finish. Only the remaining duration does.
          </p>
        </Callout>
        <Chart ratio={0.22} label="Three progress measures compared as horizontal bars" draw={drawMeasures(figures)} />
      </>
    );
  },
});

/** How far the calendar is ahead of the work. */
function Gap({ dur, phys, linear, judged }: Figures) {
  // Positive when the calendar leads, negative when the work does. The opening values give 60 − 25
  // = 35.
  const gap = dur - phys;
  // The sign is dropped here because the lead puts it into words. Agreement is decided on this
  // text, so a gap as small as 0.048, from 1 day of 105 against 1%, need not be exactly zero.
  const points = numBeside(suspiciousGap, Math.abs(gap), 1);
  const lead =
    points === '0.0'
      ? 'Duration % and physical % agree.'
      : `Duration % is ${points} points ${gap < 0 ? 'behind' : 'ahead of'} physical %.`;
  // Work that is ahead of the calendar lands here too, however large the lead. A gap of exactly 25
  // goes on to the warning, as in the challenge.
  if (gap < suspiciousGap) {
    return (
      <Advice kind="hint" lead={lead}>
        Duration percent measures the calendar, physical percent the work. Between the first day and the last, they
        agree only by chance.
      </Advice>
    );
  }
  return (
    <Advice kind="no" lead={lead}>
      {roundTo(dur, 0)}% of the time has gone and {phys}% of the work is done.{' '}
      {Number.isFinite(judged)
        ? `At the rate achieved so far the rest takes ${counted(roundTo(judged, 0), 'day')}.`
        : 'With nothing achieved, there is no rate to judge the rest by.'}{' '}
      Unless you enter a remaining duration, the software assumes {linear}.
    </Advice>
  );
}

function drawMeasures({ dur, phys, units }: Figures): Draw {
  return (g, w, ht) => {
    const measures = [
      { label: 'Duration %', value: dur, col: C.amb, textCol: C['amb-text'] },
      { label: 'Physical %', value: phys, col: C.grn },
      { label: 'Units %', value: units, col: C.teal },
    ];
    // Ten pixels stay free above and below the rows. At a height of 110 each row takes 30 and its
    // bar 18, so the bars start at 16, 46 and 76.
    const row = (ht - 20) / measures.length;
    // The text takes the colour of its bar unless a measure brings its own. The default refers to
    // col, which therefore has to be unpacked first.
    for (const [place, { label, value, col, textCol = col }] of measures.entries()) {
      const height = row * 0.6;
      const track = { left: 82, right: w - 54, y: 10 + place * row + (row - height) / 2, height };
      trackBar(g, track, { label, share: value / 100, text: `${num(value, 1)}%`, col, textCol });
    }
  };
}
