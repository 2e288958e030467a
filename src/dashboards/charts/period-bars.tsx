/*
 * Lays out the periods in slots of equal width and hands the drawing, the axes and the read-out to
 * `BarFigure`. Bars, month labels, pointer and read-out all go by the same `slots`, so a change of
 * the layout moves them together.
 */
import { useCallback, useMemo } from 'react';
import { dayInFilesAndReports, dayMs, type Time } from '../../basics/time';
import type { ChartBar, ChartFormat, ColoredSeries } from '../../core/reports/chart-series';
import { TimeAxis, ValueGrid } from '../../panes/charts/axes';
import { BarFigure } from '../../panes/charts/bar-figure';
import { ReadOut, ReadOutLine } from '../../panes/charts/chart-figure';
import { useChartPlace } from '../../panes/charts/chart-place';
import { monthLabel, monthsOfPeriods } from '../../panes/charts/scale';
import { drawPeriods, periodSlots } from './period-drawing';

interface PeriodBarsProps {
  title: string;
  /** At least one; by their ends. */
  periods: readonly ChartBar[];
  series: readonly ColoredSeries[];
  fmt: ChartFormat;
}

/** The values of each month side by side. */
export function PeriodBars({ title, periods, series, fmt }: PeriodBarsProps) {
  const { box, place } = useChartPlace('fitted');
  const slots = useMemo(() => periodSlots(periods, series, box), [periods, series, box]);
  // Without a place it draws all periods, with one just that period.
  const draw = useCallback(
    (place?: number) => drawPeriods(periods, series, slots, place === undefined ? undefined : [place]),
    [periods, series, slots],
  );
  // Judged by the first two ends alone: weeks lie 7 days apart, months at least 28. A single
  // period counts as a month.
  const isWeekly = periods.length > 1 && periods[1].t - periods[0].t < 20 * dayMs;
  const weekOf = (end: Time) => (isWeekly ? `Week to ${dayInFilesAndReports(end)}` : null);
  // Takes fractions too: `place + 0.5` is the middle of a slot, where the label of the axis goes.
  const leftOf = (place: number) => box.left + place * slots.slot;
  // A missing value is told as a dash and a zero as a number, though neither has a bar.
  const lines = ({ values }: ChartBar) =>
    series.map(({ id, label, color }) => {
      const value = values.get(id) ?? null;
      return { id, color, text: `${label}: ${value === null ? '–' : fmt(value)}` };
    });
  return (
    <BarFigure
      title={title}
      inWords={periods
        .map((one) => [weekOf(one.t) ?? monthLabel(one.t), ...lines(one).map(({ text }) => text)].join(', '))
        .join('. ')}
      box={box}
      place={place}
      series={series}
      hasLegend
      count={periods.length}
      draw={draw}
      placeAt={(x) => {
        // With a left edge of 40 and slots of 50, an x of 95 gives 1.1 and so place 1. Left of the
        // box the result is negative, which counts as no period.
        const place = Math.floor((x - box.left) / slots.slot);
        return place >= 0 && place < periods.length ? place : null;
      }}
      readOut={(place) => (
        <ReadOut x={leftOf(place)} box={box}>
          <b>{monthLabel(periods[place].t)}</b>
          {weekOf(periods[place].t)}
          {lines(periods[place]).map(({ id, color, text }) => (
            <ReadOutLine key={id} color={color} text={text} />
          ))}
        </ReadOut>
      )}
      axes={
        <>
          <ValueGrid scale={{ box, max: slots.max }} format={fmt} parts={2} />
          <TimeAxis
            labels={monthsOfPeriods(
              periods.map(({ t }, place) => ({ x: leftOf(place + 0.5), text: monthLabel(t) })),
              box,
            )}
            box={box}
          />
        </>
      }
    />
  );
}
