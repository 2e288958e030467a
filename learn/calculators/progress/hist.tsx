/*
 * Models the people a project needs over time as a bell-shaped curve and holds it against a fixed
 * limit. The slider values go through work, which turns them into Figures; the challenge test,
 * Result and drawHistogram then read those figures and do not go back to the sliders. Verdicts
 * rest on the unrounded excess, while the work and the days shown are rounded, so isOver has to
 * travel beside spill.
 */
import { roundTo, sum } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { numBeside } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { axes, bar, dashedLine, gridY, monoFont, scale, tx } from '../kit/drawing';

const periods = 24;
/**
 * Turns work at the limit into days: a spill of 961 at a limit of 200 gives 961 / 200 × 30, about
 * 144 days.
 */
const daysPerPeriod = 30;

interface Figures {
  peak: number;
  /** Where the peak lies, in per cent of the duration. */
  position: number;
  limit: number;
  /** People needed in each period. */
  demand: number[];
  /** How many periods need more people than there are. */
  over: number;
  /** Whether any work is left over, be it too little to show as a whole number. */
  isOver: boolean;
  /** The work above the limit, in whole person-periods. */
  spill: number;
  /** Days that it takes at the limit. */
  push: number;
}

export const hist = calculator({
  t: 'Resource histogram',
  tag: 'demand against a levelling limit',
  controls: {
    peak: range('Peak demand', 80, 600, 10, 340),
    limit: range('Availability limit', 80, 600, 10, 200),
    position: range('Peak position', 20, 90, 5, 55),
    spread: range('Profile spread', 8, 45, 1, 22),
  },
  work({ peak, limit, position, spread }): Figures {
    // Each period is sampled at its middle, hence the half. With the peak at 55%, period 13 lies
    // at 13.5 / 24 = 0.5625, which is 0.0125 past the peak, and needs about 339 of the 340 people.
    // The highest bar can therefore stay a little below peak.
    const demand = Array.from({ length: periods }, (_, period) => {
      const fromPeak = (period + 0.5) / periods - position / 100;
      // A normal curve without its usual scaling factor, so that the top equals peak. The spread
      // acts as the standard deviation, and its slider starts at 8, which keeps the divisor above
      // zero.
      return peak * Math.exp(-(fromPeak ** 2) / (2 * (spread / 100) ** 2));
    });
    // A period that needs exactly the limit is not over. Filtering before the subtraction keeps
    // idle people in quiet periods from offsetting the excess in busy ones.
    const excess = demand.filter((people) => people > limit).map((people) => people - limit);
    const spill = sum(excess);
    // Rounding comes last: two periods with 0.22 people too many give a spill of 0.44, which shows
    // as 0 while isOver stays true.
    return {
      peak,
      position,
      limit,
      demand,
      over: excess.length,
      isOver: spill > 0,
      spill: roundTo(spill, 0),
      push: roundTo((spill / limit) * daysPerPeriod, 0),
    };
  },
  chal: {
    text: 'Bring the peak demand within the availability limit, without raising the limit above 220.',
    // Asks isOver and not spill, since a spill that rounds to 0 may still be an excess.
    test: ({ isOver, limit }) => !isOver && limit <= 220,
  },
  Result: (figures) => {
    const { demand, limit, over, isOver, spill, push } = figures;
    const tone = isOver ? 'bad' : 'good';
    return (
      <>
        <Chart
          ratio={0.36}
          label="Manpower histogram with demand bars against an availability limit, spill shown in red"
          draw={drawHistogram(figures)}
        />
        <Tiles>
          <Kpi k="Peak demand" v={numBeside(limit, Math.max(...demand), 0)} sub="persons" />
          <Kpi k="Limit" v={limit} sub="persons" />
          <Kpi k="Periods over" v={`${over} of ${periods}`} tone={tone} />
          <Kpi k="Spill" v={isOver && spill === 0 ? 'below 1' : spill} sub="person-periods" tone={tone} />
          <Kpi k="Est. push" v={`${push} d`} sub="if levelled" tone={push > 0 ? 'warn' : 'good'} />
        </Tiles>
        {isOver ? (
          <Advice kind="no" lead="Not resourceable as planned.">
            {over === 1 ? 'One period needs' : `${over} of the ${periods} periods need`} more people than you have.
            There are three ways out, the least painful first. Smooth the work within its float, and the finish stays
            where it is. Level it, and accept {push > 0 ? `about ${counted(push, 'more day')}` : 'some hours more'}. Or
            raise the limit, which costs money and ends where the site is full, the camp has no bed left or the work
            permits run out.
          </Advice>
        ) : (
          <Advice kind="ok" lead="Within the limit throughout.">
            No period needs more people than you have. When one does, smooth within float before you touch the finish
            date.
          </Advice>
        )}
      </>
    );
  },
});

function drawHistogram({ peak, position, limit, demand }: Figures): Draw {
  return (g, w, ht) => {
    const pad = { l: 34, r: 10, t: 12, b: 22 };
    const right = w - pad.r;
    const bottom = ht - pad.b;
    // Leaves 12% of headroom above the taller of the two: 1.12 × 340 is 380.8, and the axis says
    // 381.
    const most = 1.12 * Math.max(peak, limit);
    const y = scale(0, most, bottom, pad.t);
    gridY(g, w, ht, pad, 4);
    const step = (right - pad.l) / periods;
    for (const [period, people] of demand.entries()) {
      const x = pad.l + period * step + 0.5;
      // The vertical scale runs downwards, so a height is the lower edge minus the upper one. Up
      // to the limit, held equals y(people) and the red bar gets no height; above it, red sits on
      // top of teal.
      const held = y(Math.min(people, limit));
      bar(g, x, held, step - 1, bottom - held, C.teal);
      bar(g, x, y(people), step - 1, held - y(people), C.red);
    }
    dashedLine(g, [pad.l, y(limit)], [right, y(limit)], C.red);
    // The label stands where the bars are lower, on a ground of its own in case they reach it.
    const labelWidth = 62;
    // At the opening position of 55 the peak lies right of the middle, so the label goes to the
    // left edge.
    const labelX = position < 50 ? right - labelWidth : pad.l + 1;
    bar(g, labelX, y(limit) - 16, labelWidth, 14, 'rgb(255 255 255 / 85%)');
    tx(g, `limit ${limit}`, labelX + labelWidth / 2, y(limit) - 5, C.red, monoFont(11, 'bold'), 'center');
    axes(g, w, ht, pad, 'period →');
    tx(g, `${roundTo(most, 0)}`, pad.l - 5, pad.t + 8, C.mute, monoFont(11), 'right');
    tx(g, '0', pad.l - 5, bottom, C.mute, monoFont(11), 'right');
  };
}
