/*
 * Explains earned schedule with one worked case: the chart finds the month for which today's
 * earned value was planned, and the box repeats the calculation in figures. The derived numbers
 * are computed once, when the module loads, and serve both parts. The case has to be a late
 * project: the minus sign of SV(t) and the words "months late" are fixed text.
 */
import { earnedScheduleCase, plannedMonth, plannedValue } from '../../content/cases';
import { num } from '../../pieces/numbers';
import { Axes, Box, Curve, Dot, Figure, Line, T } from '../kit';

const plot = { x: 70, y: 36, w: 550, h: 132 };
const floor = plot.y + plot.h;
/**
 * The axis runs from month 9 to month 14 at 110 per month, so month 11 is at 70 + 220 = 290. Other
 * months fall outside the plot.
 */
const xOf = (month: number) => plot.x + ((month - 9) / 5) * plot.w;
/**
 * Values run from 30 at the floor to 70 at the top; 50 lies halfway, at 168 - 66 = 102.
 */
const yOf = (value: number) => floor - ((value - 30) / 40) * plot.h;

const { earned, month: today, plannedMonths } = earnedScheduleCase;
const curve = plannedValue.filter(([month]) => month <= today);
const earnedSchedule = plannedMonth(earned);
const whole = Math.floor(earnedSchedule);
/**
 * The planned values on either side of the earned one: with an earned schedule of 11.4, those of
 * months 11 and 12. This relies on curve holding a point for each month in ascending order, and on
 * today being at least whole + 1, or after is undefined.
 */
const [before, after] = curve.filter(([month]) => month >= whole).map(([, value]) => value);
/**
 * This is SPI(t), below 1 when late, so dividing the planned duration by it gives a longer
 * forecast.
 */
const index = earnedSchedule / today;

export function EarnedScheduleGap() {
  const x = xOf(earnedSchedule);
  const y = yOf(earned);
  return (
    <Figure
      height={200}
      title="WHEN SHOULD TODAY’S PROGRESS HAVE BEEN REACHED?"
      label={`The value earned by month ${today} was planned for month ${num(earnedSchedule)}, so the project is ${num(today - earnedSchedule)} months late.`}
    >
      <Axes {...plot} />
      <Line from={[plot.x, y]} to={[xOf(today), y]} color="red" width={2} dashes="5 4" />
      <T x={plot.x - 6} y={y + 4} as="s" anchor="end">
        EV {earned}
      </T>
      <Curve points={curve.map(([month, value]) => [xOf(month), yOf(value)])} color="navy" />
      {curve.map(([month, value]) => (
        <g key={month}>
          <Dot x={xOf(month)} y={yOf(value)} r={3.4} color="navy" />
          <T x={xOf(month)} y={floor + 16} as="s" anchor="middle">
            M{month}
          </T>
        </g>
      ))}
      <T x={xOf(13) - 12} y={yOf(57.5) - 6} as="k" anchor="end">
        PV
      </T>

      <Line from={[x, y]} to={[x, floor]} color="vio" width={2} />
      <Dot x={x} y={y} r={5} color="vio" />
      <T x={x - 4} y={y - 14} as="k" anchor="end">
        ES = {num(earnedSchedule)}
      </T>
      <Line from={[x, floor - 10]} to={[xOf(today), floor - 10]} color="amb" width={5} />
      <T x={(x + xOf(today)) / 2} y={floor - 18} as="k" anchor="middle">
        SV(t) = −{num(today - earnedSchedule)} months
      </T>

      <Box x={636} y={38} w={148} h={138} />
      <T x={646} y={58} as="k">
        Month {today}
      </T>
      <T x={646} y={75} as="s">
        C = {whole} whole months
      </T>
      <T x={646} y={91} as="s">
        I = ({earned}−{before})/({after}−{before})
      </T>
      <T x={774} y={105} as="s" anchor="end">
        = {num(earnedSchedule - whole)}
      </T>
      <T x={646} y={121} as="s">
        SPI(t) = {num(earnedSchedule, 1)}/{today}
      </T>
      <T x={774} y={135} as="s" anchor="end">
        = {num(index, 3)}
      </T>
      <T x={646} y={151} as="s">
        IEAC(t) = {plannedMonths}/{num(index, 3)}
      </T>
      <T x={774} y={165} as="k" anchor="end">
        = {num(plannedMonths / index, 1)} months
      </T>
    </Figure>
  );
}
