/*
 * Draws planned and earned value as two curves and marks the gap between them twice, vertically as
 * money and horizontally as time. The curves are a schematic pair of logistics in fractions of
 * duration and budget, whereas the percentage and the weeks in the texts are computed from the
 * earned schedule case. A change to that case therefore alters the sentences but not the curves.
 */
import { earnedScheduleCase, plannedMonth, plannedValue } from '../../content/cases';
import { along, logistic, sampled } from '../../pieces/curves';
import { num, pc } from '../../pieces/numbers';
import { Axes, Bar, Curve, Dot, Figure, Line, T } from '../kit';

const plot = { x: 70, y: 36, w: 630, h: 132 };
const foot = plot.y + plot.h;
/**
 * Together with y, turns fractions from 0 to 1 into drawing positions: 0 to 1 across is 70 to 700,
 * and 0 to 1 upwards is 168 to 36.
 */
const x = (at: number) => plot.x + at * plot.w;
const y = (share: number) => foot - share * plot.h;

/**
 * The middle 0.5 and the steepness 10 return in earnedSchedule, which solves this curve for time;
 * the three must be changed together, or the violet line would no longer end on the planned curve.
 */
const planned = (at: number) => logistic(at, 0.5, 10);
const earned = (at: number) => logistic(at, 0.67, 10);
const today = 0.62;
/**
 * About 0.38, as today lies 0.05 before the middle of the earned curve. The plan reached that
 * share at 0.45, so the horizontal gap is 0.17, the same as the shift between the two middles.
 */
const earnedToday = earned(today);
/** When the plan reaches what is earned today. */
const earnedSchedule = 0.5 + Math.log(earnedToday / (1 - earnedToday)) / 10;

/** The curves show the principle; what is said about them is true of the GIS and equipment. */
const { earned: value, month } = earnedScheduleCase;
/**
 * The shortfall as a share of the value planned for that month: 80 earned against 100 planned
 * would give 0.2, shown as 20%.
 */
const behind = 1 - value / along(plannedValue, month);
/**
 * The month reached less the month in which the plan had this value, so a positive number means
 * late. The text turns it into weeks by 52 / 12; three months would read as 13 weeks.
 */
const monthsLate = month - plannedMonth(value);

/**
 * The amber and violet lines meet at today's point on the earned curve, where both gaps begin.
 * Their captions and colour samples have fixed positions, so they do not follow if the curves are
 * changed.
 */
export function TwoGaps() {
  return (
    <Figure
      height={202}
      title="ONE DELAY, READ TWICE: IN MONEY AND IN TIME"
      label="Earned value lies below planned value. The vertical gap between the curves is the variance in money, the horizontal gap the delay in time."
    >
      <Axes {...plot} />
      <Line from={[x(today), plot.y]} to={[x(today), foot]} dashes="3 3" />
      <Line from={[x(earnedSchedule), y(earnedToday)]} to={[x(earnedSchedule), foot]} dashes="3 3" />
      <Curve points={sampled(40, (at) => [x(at), y(planned(at))])} color="navy" />
      <Curve points={sampled(40, (at) => [x(at), y(earned(at))])} color="red" dashes="5 4" />
      <Line from={[x(today), y(planned(today))]} to={[x(today), y(earnedToday)]} color="amb" width={6} />
      <Line from={[x(earnedSchedule), y(earnedToday)]} to={[x(today), y(earnedToday)]} color="vio" width={6} />
      <Dot x={x(earnedSchedule)} y={y(earnedToday)} r={4.5} color="vio" />
      <Bar x={494} y={112} w={4} h={12} fill="amb" rx={1} />
      <T x={504} y={122} as="k">
        VERTICAL GAP = SV
      </T>
      <T x={504} y={137} as="s">
        “We are {pc(behind, 0)} behind plan.”
      </T>
      <Bar x={328} y={90} w={12} h={4} fill="vio" rx={1} />
      <T x={322} y={96} as="k" anchor="end">
        HORIZONTAL GAP = SV(t)
      </T>
      <T x={322} y={111} as="s" anchor="end">
        “We are {num((monthsLate * 52) / 12, 0)} weeks late.”
      </T>
      <T x={x(earnedSchedule)} y={182} as="k" anchor="middle">
        ES
      </T>
      <T x={x(today)} y={182} as="k" anchor="middle">
        today
      </T>
      {(['PV', 'EV'] as const).map((name, row) => (
        <g key={name}>
          <Bar x={724} y={42 + 18 * row} w={12} h={4} fill={name === 'PV' ? 'navy' : 'red'} rx={1} />
          <T x={742} y={48 + 18 * row} as="k">
            {name}
          </T>
        </g>
      ))}
      <T x={400} y={198} as="k" anchor="middle">
        A project director can act on a gap in weeks, but not on a gap in money.
      </T>
    </Figure>
  );
}
