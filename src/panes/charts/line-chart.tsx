import { memo, useMemo, useState } from 'react';
import { commonDateForm, formatDay } from '../../basics/dates';
import type { Time } from '../../basics/time';
import type { ChartFormat, ChartMarker, ChartSeries } from '../../core/reports/chart-series';
import { formatCompact } from '../../core/reports/texts';
import { MarkerLine, TimeAxis, ValueGrid } from './axes';
import { ChartFigure, inkOf, Legend, ReadOut, ReadOutLine } from './chart-figure';
import { useChartPlace, type WantedBox } from './chart-place';
import { drawLines, endLabels as labelsAtEnds, lineScale, linesInWords, pointAt } from './line-drawing';
import { markAt } from './marks';
import { type ChartScale, hasEndRoom, monthLabels, standardBox, timeAtX, xOf, yOf } from './scale';

interface LineChartProps {
  title?: string | undefined;
  /** The standard one has room for the last values beside the plot. */
  box?: WantedBox;
  series: readonly ChartSeries[];
  markers?: readonly ChartMarker[];
  /** Stands behind the values that are read out. */
  unit?: string;
  /** The end of the value axis; absent: what holds all values. */
  yMax?: number;
  fmt?: ChartFormat;
  /** How days are written; absent in Reports, which have one form for everybody. */
  dateForm?: string;
  /** Fills the room under the lines that are not dashed. */
  area?: boolean;
  legend?: boolean;
  /** Tells the last values beside the plot, if there is room. */
  endLabels?: boolean;
}

const none: readonly ChartMarker[] = [];

/** Lines over time. Under the pointer it reads out what held at that time. */
export function LineChart(props: LineChartProps) {
  const { title, box: wanted = standardBox, series, markers = none, unit = '', yMax } = props;
  const { fmt = formatCompact, dateForm = commonDateForm, area, legend = true, endLabels = true } = props;
  const { box, place } = useChartPlace(wanted, endLabels);
  const [time, setTime] = useState<Time | null>(null);
  const scale = useMemo(() => lineScale(series, box, yMax), [series, box, yMax]);
  const inWords = useMemo(
    () => scale && linesInWords(series, scale, markers, (value) => fmt(value, unit), dateForm),
    [series, scale, markers, fmt, unit, dateForm],
  );
  if (!scale) return <p className="muted">No data to chart.</p>;
  return (
    <ChartFigure
      title={title}
      inWords={inWords!}
      box={scale.box}
      place={place}
      legend={
        <Legend series={series} sample={(one, place) => <LineSample series={one} place={place} />} isHidden={!legend} />
      }
      onHover={(x) => setTime(x === null ? null : timeAtX(scale, x))}
      readOut={
        time !== null && (
          <ReadOut x={xOf(scale, time)} box={scale.box}>
            <b>{formatDay(time, dateForm)}</b>
            {series.map((one) => {
              const value = pointAt(one, time)?.v ?? null;
              return (
                <ReadOutLine
                  key={one.id}
                  color={one.color}
                  text={`${one.label}: ${value === null ? '–' : fmt(value, unit)}`}
                />
              );
            })}
          </ReadOut>
        )
      }
    >
      {markers.map((marker) => (
        <MarkerLine key={`${marker.label} ${marker.color}`} marker={marker} scale={scale} />
      ))}
      <Plot series={series} scale={scale} format={fmt} hasArea={area} hasEndLabels={endLabels && hasEndRoom(box)} />
      {time !== null && <Crosshair series={series} scale={scale} time={time} />}
    </ChartFigure>
  );
}

interface PlotProps {
  series: readonly ChartSeries[];
  scale: ChartScale;
  format: ChartFormat;
  hasArea: boolean | undefined;
  hasEndLabels: boolean;
}

/** All that stays as it is while the pointer and the markers move. */
const Plot = memo(function Plot({ series, scale, format, hasArea, hasEndLabels }: PlotProps) {
  return (
    <>
      <ValueGrid scale={scale} format={format} />
      <TimeAxis labels={monthLabels(scale)} box={scale.box} />
      {drawLines(series, scale).map(({ series: { id, color, dashed }, line, area, marks }) => (
        <g key={id} className="chart-line" style={inkOf(color)}>
          {hasArea && area && <path className="chart-area" d={area} />}
          {line && <path d={line} strokeDasharray={dashed ? '5 4' : undefined} />}
          {marks && <path className="chart-marks" d={marks} />}
        </g>
      ))}
      {hasEndLabels &&
        labelsAtEnds(series, scale, format).map(({ id, color, text, y }) => (
          <g key={id} style={inkOf(color)}>
            <text className="chart-label" x={scale.box.right + 6} y={y + 4}>
              {text}
            </text>
          </g>
        ))}
    </>
  );
});

function Crosshair({ series, scale, time }: { series: readonly ChartSeries[]; scale: ChartScale; time: Time }) {
  const { top, bottom } = scale.box;
  const x = xOf(scale, time);
  return (
    <g className="chart-crosshair">
      <line x1={x} x2={x} y1={top} y2={bottom} />
      {series.map((one) => {
        const point = pointAt(one, time);
        return (
          point &&
          point.v !== null && (
            <circle key={one.id} style={inkOf(one.color)} cx={xOf(scale, point.t)} cy={yOf(scale, point.v)} r={4} />
          )
        );
      })}
    </g>
  );
}

interface LineSampleProps {
  series: Pick<ChartSeries, 'color' | 'dashed'>;
  /** The place of the series in the list, which tells its mark. */
  place: number;
}

export function LineSample({ series: { color, dashed }, place }: LineSampleProps) {
  return (
    <svg className="chart-line" style={inkOf(color)} width={18} height={8} aria-hidden>
      <path d="M0,4h18" strokeDasharray={dashed ? '4 3' : undefined} />
      <path className="chart-marks" d={markAt(place, 9, 4)} />
    </svg>
  );
}
