/*
 * Draws weekly bars of stacked series, or a short note when there are no bars. The box fitted to
 * the place goes with the bars and series into one scale, which serves the drawing, the axes, the
 * marker and the way back from the pointer to a bar, so all agree on where a time stands.
 * BarFigure gets the drawing, the hit test and the read-out as functions.
 */
import { useCallback, useMemo } from 'react';
import { commonDateForm, formatDay } from '../../basics/dates';
import { noAssignments } from '../../core/reports/analysis/resource-profile';
import type { ChartBar, ChartMarker, ColoredSeries } from '../../core/reports/chart-series';
import { formatCompact } from '../../core/reports/texts';
import { MarkerLine, TimeAxis, ValueGrid } from './axes';
import { barAt, barTotal, drawStacks, largestParts, stackScale, stacksInWords } from './bar-drawing';
import { BarFigure } from './bar-figure';
import { ReadOut, ReadOutLine } from './chart-figure';
import { useChartPlace, type WantedBox } from './chart-place';
import { monthLabels, standardBox, timeAtX, xOf } from './scale';

interface StackedHistogramProps {
  title?: string | undefined;
  box?: WantedBox;
  bars: readonly ChartBar[];
  series: readonly ColoredSeries[];
  unit?: string;
  marker?: ChartMarker | undefined;
  /** How days are written; absent in Reports, which have one form for everybody. */
  dateForm?: string;
}

/** Quantities by week, those of all series on top of each other. */
export function StackedHistogram(props: StackedHistogramProps) {
  // The check stands outside Histogram, whose hooks would otherwise be skipped in some renders and
  // not in others.
  return props.bars.length === 0 ? <p className="muted">{noAssignments}</p> : <Histogram {...props} />;
}

function Histogram(props: StackedHistogramProps) {
  const { title, box: wanted = standardBox, bars, series, unit, marker, dateForm = commonDateForm } = props;
  const { box, place } = useChartPlace(wanted);
  const scale = useMemo(() => stackScale(bars, series, box), [bars, series, box]);
  const inWords = useMemo(() => stacksInWords(bars, series, unit, dateForm), [bars, series, unit, dateForm]);
  // This place is the index of a single bar and hides the outer one. It is compared with undefined
  // because 0 is the first bar.
  const draw = useCallback(
    (place?: number) => drawStacks(bars, series, scale, place === undefined ? undefined : [place]),
    [bars, series, scale],
  );
  return (
    <BarFigure
      title={title}
      inWords={inWords}
      box={scale.box}
      place={place}
      series={series}
      hasLegend={series.length > 1}
      count={bars.length}
      draw={draw}
      placeAt={(x) => {
        // Left and right of the plot the time is null, and no bar is looked up. In the standard
        // box the plot runs from 56 to 548, so x = 302 gives the time halfway along the axis.
        const time = timeAtX(scale, x);
        return time === null ? null : barAt(bars, time);
      }}
      readOut={(place) => (
        <ReadOut x={xOf(scale, bars[place].t)} box={scale.box}>
          <b>Week of {formatDay(bars[place].t, dateForm)}</b>
          {largestParts(bars[place], series).map(({ id, label, color, value }) => (
            <ReadOutLine key={id} color={color} text={`${label}: ${formatCompact(value, unit)}`} />
          ))}
          <b>Total: {formatCompact(barTotal(bars[place], series), unit)}</b>
        </ReadOut>
      )}
      axes={
        <>
          <ValueGrid scale={scale} format={formatCompact} />
          <TimeAxis labels={monthLabels(scale)} box={scale.box} />
        </>
      }
    >
      {marker && <MarkerLine marker={marker} scale={scale} />}
    </BarFigure>
  );
}
