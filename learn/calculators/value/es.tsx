/*
 * Measures progress in time instead of money: it finds the month in which the plan had reached
 * today's earned value and compares that month with the actual time. work derives the gap, both
 * indices and the forecast from three controls. Result words them, and drawGap draws the same
 * Figures onto the planned curve. The curve in plannedValue sets the limits of two sliders and the
 * width of the chart, so its points must stand in order of time.
 */
import { roundTo } from '../../../src/basics/numbers';
import { earnedScheduleCase, plannedMonth, plannedValue } from '../../content/cases';
import { C } from '../../pieces/colors';
import { along } from '../../pieces/curves';
import { Kpi, Tiles } from '../../pieces/kpi';
import { num, numBeside } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { axes, dashedLine, dot, gridY, line, monoFont, type Point, poly, scale, tx } from '../kit/drawing';
import { labelsOf } from '../kit/labels';

/**
 * The earned slider starts at the lowest planned value and the time slider at the first month. As
 * work divides by the time, that month must be above 0.
 */
const [firstMonth, leastValue] = plannedValue[0];
const [lastMonth] = plannedValue[plannedValue.length - 1];

interface Figures {
  ev: number;
  /** The planned value at the actual time. */
  pv: number;
  /**
   * The planned duration, in months.
   */
  planned: number;
  /** The month by which the plan had what is earned today. */
  es: number;
  /**
   * The actual time, in months.
   */
  at: number;
  /** SV(t), in months. */
  svt: number;
  /**
   * SPI(t), the earned month divided by the actual one.
   */
  spit: number;
  spi: number;
  /** IEAC(t), in months. */
  forecast: number;
}

export const es = calculator({
  t: 'Earned Schedule',
  tag: 'the horizontal gap · SPI vs SPI(t)',
  controls: {
    earned: range('Earned value to date', leastValue, 74, 0.5, earnedScheduleCase.earned),
    time: range('Actual time (months)', firstMonth, lastMonth, 0.1, earnedScheduleCase.month),
    planned: range('Planned duration (months)', 16, 36, 1, earnedScheduleCase.plannedMonths),
  },
  work({ earned, time, planned }): Figures {
    const es = plannedMonth(earned);
    const pv = along(plannedValue, time);
    // Above 1 means more months of plan earned than have passed. The forecast divides the planned
    // duration by this: at 0.75, 24 months become 32.
    const spit = es / time;
    return {
      ev: earned,
      pv,
      planned,
      es,
      at: time,
      // What a computer loses in fractions must not make a project late.
      svt: roundTo(es - time, 9),
      spit,
      spi: roundTo(earned / pv, 9),
      forecast: planned / spit,
    };
  },
  chal: {
    text: 'Leave the earned value at 41.0 and the planned duration at 24 months. Set the actual time so that SPI(t) is exactly 0.750: the point at which IEAC(t) forecasts 32 months.',
    // The time moves in steps of 0.1 and need not hit the ratio exactly, so the value counts as
    // soon as it reads 0.750.
    test: ({ spit }) => num(spit, 3) === '0.750',
  },
  Result: (figures) => {
    const { planned, es, at, svt, spit, spi, forecast } = figures;
    // This relies on the rounding in work: without it, a gap of a tiny negative fraction would
    // turn the tiles bad and the exact comparison with 0 below would fail.
    const tone = svt >= 0 ? 'good' : 'bad';
    // numBeside keeps a near miss visible: a value just off the one it is compared with gets more
    // digits instead of being rounded onto it.
    const months = numBeside(planned, forecast, 1);
    const difference = numBeside(0, Math.abs(forecast - planned), 1);
    return (
      <>
        <Chart
          ratio={0.34}
          label="Planned value curve with the earned schedule point and the horizontal time gap marked"
          draw={drawGap(figures)}
        />
        <Tiles haveSymbols>
          <Kpi k="ES" v={num(es)} sub="months of plan earned" tone="good" />
          <Kpi k="AT" v={num(at, 1)} sub="months elapsed" />
          <Kpi k="SV(t)" v={num(svt)} sub="months" tone={tone} />
          <Kpi k="SPI(t)" v={numBeside(1, spit, 3)} sub="ES ÷ AT" tone={tone} />
          <Kpi k="SPI" v={numBeside(1, spi, 3)} sub="EV ÷ PV — currency" tone={spi >= 1 ? 'good' : 'bad'} />
          <Kpi k="IEAC(t)" v={months} sub="forecast months" tone={tone} />
        </Tiles>
        <Advice
          kind={svt < -0.5 ? 'no' : 'ok'}
          lead={svt === 0 ? 'Exactly on plan.' : `${svt < 0 ? 'Behind' : 'Ahead'} by ${num(Math.abs(svt))} months.`}
        >
          SPI is {num(spi, 3)} and SPI(t) {num(spit, 3)}. They seldom agree, because one divides money by money and the
          other time by time. At this pace the works take <b>{months} months</b>
          {svt === 0 ? ', as planned' : ` where ${planned} were planned, ${difference} ${svt > 0 ? 'fewer' : 'more'}`}.
          Hold that against the finish that the critical path forecasts. If the two are far apart, somebody has some
          explaining to do.
        </Advice>
      </>
    );
  },
});

function drawGap({ ev, pv, es, at, svt }: Figures): Draw {
  return (g, w, ht) => {
    const pad = { l: 62, r: 16, t: 20, b: 22 };
    const x = scale(firstMonth, lastMonth, pad.l, w - pad.r);
    const y = scale(30, 80, ht - pad.b, pad.t);
    const curve = plannedValue.map(([month, value]): Point => [x(month), y(value)]);
    // Three points span both gaps. now and earned share a height, so the line between them is the
    // gap in time; now and plannedNow share a month, so theirs is the gap in value.
    const now: Point = [x(at), y(ev)];
    const plannedNow: Point = [x(at), y(pv)];
    const earned: Point = [x(es), y(ev)];

    gridY(g, w, ht, pad, 4);
    axes(g, w, ht, pad);
    dashedLine(g, [x(at), pad.t], [x(at), ht - pad.b], C.rule);
    dashedLine(g, [pad.l, y(ev)], now, C.red);
    // Later strokes cover earlier ones: the gaps must come after the curve, and the dot for ES
    // after both.
    poly(g, curve, C.navy);
    for (const point of curve) dot(g, ...point, 3, C.navy);
    line(g, now, plannedNow, C.amb, 4);
    line(g, earned, now, C.vio, 4);
    dot(g, ...earned, 5, C.vio);

    for (const [month] of plannedValue) tx(g, `M${month}`, x(month), ht - 7, C.mute, monoFont(11), 'center');
    const labels = labelsOf(g, w, ht);
    // What the labels should keep clear of is registered before the first label is put.
    labels.avoid(...curve);
    labels.avoid([pad.l, y(ev)], earned, now, plannedNow);
    labels.avoid([x(at), pad.t], [x(at), ht - pad.b]);
    labels.avoid([pad.l, ht - pad.b], [w - pad.r, ht - pad.b]);
    labels.put(`EV ${num(ev, 1)}`, [[pad.l - 8, y(ev) + 4, 'right']], C.red);
    labels.put('today', [[x(at), pad.t - 7, 'center']], C.mute);

    const bold = monoFont(11, 'bold');
    const above = y(ev) - 10;
    const below = y(ev) + 17;
    // The point for ES moves along the curve and may lie on either side of today, so several
    // places are offered, above and below the line.
    labels.put(
      `ES ${num(es)}`,
      [
        [x(es), above, 'center'],
        [x(es) + 2, above, 'right'],
        [x(es) + 8, below],
      ],
      C.vio,
      bold,
    );
    const middle = (x(es) + x(at)) / 2;
    // When the two months are close, the long wording has little room, hence a shorter one and
    // more places.
    labels.put(
      [`SV(t) = ${num(svt)} months`, `${num(svt)} months`],
      [
        [middle, below, 'center'],
        [middle, above, 'center'],
        [x(es) + 10, below],
        [x(at) - 8, above, 'right'],
        [x(es) - 4, above - 13, 'right'],
      ],
      C.vio,
      bold,
    );
    const between = (y(ev) + y(pv)) / 2 + 4;
    labels.put(
      [`SV = ${num(ev - pv, 1)}`, num(ev - pv, 1)],
      [
        [x(at) + 8, between],
        [x(at) - 8, between, 'right'],
        [x(at) + 8, below],
      ],
      C['amb-text'],
      bold,
    );
  };
}
