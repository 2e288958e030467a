/*
 * Draws lines in per cent over a histogram of periods, with a slider that narrows the time shown.
 * Two pieces of state drive it: the zoom, which picks a run of periods, and the hovered time,
 * which picks one period of that run. The run and the box give the scale, and the grid, bars and
 * lines are all drawn from the run and the scale. These two are kept between renders and the
 * drawing parts are memoized, so that moving the pointer costs little more than a new read-out and
 * one highlighted period.
 */
import { memo, useContext, useId, useMemo, useState } from 'react';
import { firstIndex } from '../../basics/numbers';
import { comboColors } from '../../core/reports/chart-colors';
import type { ChartMarker, ComboLine, ComboPeriod } from '../../core/reports/chart-series';
import { MarkerLine, TimeAxis, ValueGrid } from '../../panes/charts/axes';
import { BarSample } from '../../panes/charts/bar-figure';
import { ChartFigure, inkOf, Legend, ReadOut, ReadOutLine } from '../../panes/charts/chart-figure';
import { useChartPlace } from '../../panes/charts/chart-place';
import './combo-curve.css';
import { fillOf, Hatchings } from '../../panes/charts/hatching';
import { LineSample } from '../../panes/charts/line-chart';
import { linesInWords, pointAt } from '../../panes/charts/line-drawing';
import { type ChartScale, timeAtX } from '../../panes/charts/scale';
import { OnPaper } from '../../ui/use-printing';
import {
  comboScale,
  drawComboBars,
  drawComboLines,
  middleOf,
  periodLabels,
  periodName,
  valueLabels,
} from './combo-drawing';
import { shownPeriods, wholeRange, withFirstPeriod, withLastPeriod, type Zoom } from './period-zoom';

interface ComboCurveProps {
  /**
   * In order of time and not empty: the scale starts at the first shown period and ends at the
   * last.
   */
  periods: readonly ComboPeriod[];
  lines: readonly ComboLine[];
  /** Tells values in the drawing. */
  labels: boolean;
  legend: boolean;
  marker: ChartMarker;
  /**
   * Governs the bars, their legend entries and their value labels; the read-out tells the amounts
   * of a period either way.
   */
  showBars: boolean;
}

/**
 * Each first entry is a key of ComboPeriod, of comboColors and of the paths from drawComboBars, so
 * the three must change together. The order is that of legend, read-out and painting.
 */
const barKinds = [
  ['bl', 'Baseline'],
  ['act', 'Actual'],
  ['rem', 'Remaining'],
] as const;
const barColors = barKinds.map(([kind]) => comboColors[kind]);
/**
 * One constant, because a new empty array at each render would make Lines draw again although
 * nothing changed.
 */
const noPeriods: readonly ComboPeriod[] = [];

/** The progress of a project as lines, over bars with what each period adds to it. */
export function ComboCurve({ periods, lines, labels, legend, marker, showBars }: ComboCurveProps) {
  // Goes both to Hatchings and to fillOf, which must agree on it for the bars to find their fills.
  const chart = useId();
  const isOnPaper = useContext(OnPaper);
  const { box, place } = useChartPlace('fitted');
  const [zoom, setZoom] = useState(wholeRange);
  // Kept as a time, not as a place in the shown periods, since a place would mean another period
  // after a zoom. Null while nothing is hovered.
  const [hoveredTime, setHoveredTime] = useState<number | null>(null);
  const { first, last } = shownPeriods(periods, zoom);
  // The last period is included, hence the 1. Without the memo, each hover would make a new array,
  // and with it a new scale and new drawings.
  const shown = useMemo(() => periods.slice(first, last + 1), [periods, first, last]);
  const scale = useMemo(() => comboScale(shown, box), [shown, box]);
  const inWords = useMemo(
    () => linesInWords(lines, scale, [marker], (value) => `${value.toFixed(1)}%`),
    [lines, scale, marker],
  );
  // The first period that ends at or after the hovered time: with ends at 10, 20 and 30, a time of
  // 14 gives the second. Past the last end there is none, and no read-out.
  const hovered = hoveredTime === null ? undefined : shown[firstIndex(shown, ({ t }) => t >= hoveredTime)];
  return (
    <div className="combo-curve">
      <ChartFigure
        label="Progress S-curve with monthly histograms"
        inWords={inWords}
        box={scale.box}
        place={place}
        legend={
          legend && (
            <Legend
              series={[
                ...(showBars ? barKinds : []).map(([id, name]) => ({
                  id,
                  label: `${name} histogram`,
                  sample: <BarSample fill={fillOf(chart, comboColors[id], barColors)} />,
                })),
                ...lines.map((line, place) => ({ ...line, sample: <LineSample series={line} place={place} /> })),
              ]}
              sample={({ sample }) => sample}
            />
          )
        }
        onHover={(x) => setHoveredTime(x === null ? null : timeAtX(scale, x))}
        readOut={
          hovered && (
            <ReadOut x={middleOf(hovered, scale)} box={scale.box}>
              <b>{periodName(hovered)}</b>
              {barKinds.map(([kind, name]) => (
                <ReadOutLine
                  key={kind}
                  color={comboColors[kind]}
                  text={`${name} in month: ${hovered[kind].toFixed(1)}%`}
                />
              ))}
              {lines.map((line) => {
                // The line is read at the end of the period. A missing point and a null value both
                // become a dash, while a true 0 still reads "0.0%".
                const value = pointAt(line, hovered.t)?.v ?? null;
                const text = value === null ? '–' : `${value.toFixed(1)}%`;
                return <ReadOutLine key={line.id} color={line.color} text={`${line.label}: ${text}`} />;
              })}
            </ReadOut>
          )
        }
      >
        <Hatchings chart={chart} colors={barColors} />
        <Grid shown={shown} scale={scale} />
        {showBars && (
          <>
            <g opacity={hovered && 0.55}>
              <ComboBars chart={chart} shown={shown} scale={scale} />
            </g>
            {hovered && <ComboBars chart={chart} shown={shown} scale={scale} only={shown.indexOf(hovered)} />}
          </>
        )}
        <MarkerLine marker={marker} scale={scale} />
        <Lines
          lines={lines}
          shown={shown}
          scale={scale}
          marker={marker}
          bars={showBars ? shown : noPeriods}
          hasLabels={labels}
        />
      </ChartFigure>
      {periods.length > 2 && !isOnPaper && <ZoomSlider periods={periods} zoom={zoom} onZoom={setZoom} />}
    </div>
  );
}

interface ShownProps {
  shown: readonly ComboPeriod[];
  scale: ChartScale;
}

const Grid = memo(function Grid({ shown, scale }: ShownProps) {
  return (
    <>
      <ValueGrid scale={scale} format={String} parts={5} />
      <TimeAxis labels={periodLabels(shown, scale)} box={scale.box} />
    </>
  );
});

interface ComboBarsProps extends ShownProps {
  chart: string;
  /** The place of the only period that is drawn. */
  only?: number;
}

/**
 * While a period is hovered, this is drawn twice: all bars, dimmed by the group around them, and
 * over them the hovered period alone at full strength. The props of the first stay the same, so
 * only the second is worked out anew.
 */
const ComboBars = memo(function ComboBars({ chart, shown, scale, only }: ComboBarsProps) {
  // Undefined lets drawComboBars take all places; a test for truth would lose place 0. The whole
  // run is passed even for one period, because its length sets the width of a bar.
  const paths = drawComboBars(shown, scale, only === undefined ? undefined : [only]);
  return barKinds.map(
    ([kind]) =>
      paths[kind] && (
        <path
          key={kind}
          className="combo-bar"
          d={paths[kind]}
          style={{ fill: fillOf(chart, comboColors[kind], barColors) }}
        />
      ),
  );
});

interface LinesProps extends ShownProps {
  lines: readonly ComboLine[];
  marker: ChartMarker;
  /** The periods whose bars are drawn. */
  bars: readonly ComboPeriod[];
  hasLabels: boolean;
}

const Lines = memo(function Lines({ lines, shown, scale, marker, bars, hasLabels }: LinesProps) {
  // The number of periods decides how many points get a mark: 40 periods in a box 960 wide give a
  // step of 40 / 16, rounded up to 3, so every third point and the last one are marked.
  const drawn = drawComboLines(lines, shown.length, scale);
  // Needs the drawn lines, which the labels avoid. No two labels overlap, so their position can
  // serve as key below.
  const labels = hasLabels ? valueLabels(drawn, bars, marker, scale) : [];
  return (
    <>
      {drawn.map(({ line: { id, color }, path, marks }) => (
        <g key={id} className="chart-line" style={inkOf(color)}>
          <path d={path} />
          <path className="chart-marks" d={marks} />
        </g>
      ))}
      {labels.map(({ x, y, text, color }) => (
        <g key={`${x} ${y}`} style={inkOf(color)}>
          <text className="chart-label" x={x} y={y} textAnchor="middle">
            {text}
          </text>
        </g>
      ))}
    </>
  );
});

interface ZoomSliderProps {
  periods: readonly ComboPeriod[];
  zoom: Zoom;
  onZoom: (zoom: Zoom) => void;
}

/** Two handles on one track, for the first and the last period that are shown. */
function ZoomSlider({ periods, zoom, onZoom }: ZoomSliderProps) {
  const { first, last } = shownPeriods(periods, zoom);
  // The highest place, and the divisor for the coloured stretch: with 11 periods, places 2 to 7
  // leave 20% free on the left and 30% on the right. It would be 0 for a single period, but the
  // slider is only shown for more than two.
  const end = periods.length - 1;
  const ends = [
    { name: 'From', place: first, move: withFirstPeriod },
    { name: 'To', place: last, move: withLastPeriod },
  ];
  return (
    <div className="combo-zoom">
      <div className="combo-track" title="Drag the ends to zoom in time">
        <span style={{ left: `${(100 * first) / end}%`, right: `${100 - (100 * last) / end}%` }} />
        {ends.map(({ name, place, move }) => (
          <input
            key={name}
            type="range"
            aria-label={name}
            aria-valuetext={periodName(periods[place])}
            min={0}
            max={end}
            value={place}
            // Where both handles stand at an end of the track, the one that can leave it lies on top.
            style={{ zIndex: name === 'From' && first > end / 2 ? 1 : undefined }}
            onChange={({ target }) => onZoom(move(periods, zoom, target.valueAsNumber))}
          />
        ))}
      </div>
      <span>
        {periodName(periods[first])} – {periodName(periods[last])}
      </span>
      {last - first < end && (
        <button type="button" className="link" onClick={() => onZoom(wholeRange)}>
          reset
        </button>
      )}
    </div>
  );
}
