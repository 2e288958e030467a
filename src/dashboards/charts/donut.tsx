/*
 * Shows slices as a ring and as a legend, both built from the same list. Ring and legend write to
 * one hovered id, and that id fades the other slices, marks its legend row and swaps the two texts
 * in the middle for the slice's value and share. Choosing is not kept here: `onPick` hands an id
 * to the parent, and the choice comes back through `selected`.
 */
import { type CSSProperties, useId, useMemo, useState } from 'react';
import { sum } from '../../basics/numbers';
import type { DonutSlice } from '../../core/reports/chart-series';
import { BarSample } from '../../panes/charts/bar-figure';
import { ChartDrawing } from '../../panes/charts/chart-figure';
import { classNames } from '../../ui/class-names';
import './donut.css';
import { fillOf, Hatchings } from '../../panes/charts/hatching';
import { donutBox, donutCenter, drawRing, sizeInRing, sliceShare } from './donut-drawing';

interface DonutProps {
  slices: readonly DonutSlice[];
  /** Stands in the middle; absent: the sum. */
  total?: string;
  caption?: string;
  fmtValue?: (value: number) => string;
  /** The ids of the slices that are chosen. */
  selected?: readonly string[];
  /** Makes slices something to choose by. */
  onPick?: ((id: string) => void) | undefined;
}

const none: readonly string[] = [];

/** A ring of slices, with a legend that tells their values. */
export function Donut(props: DonutProps) {
  const { slices, total, caption = 'activities', fmtValue = String, selected = none, onPick } = props;
  // The same id and the same `colors` go to `Hatchings` and to each `fillOf`, so the two calls
  // must be changed together.
  const chart = useId();
  const [hoveredId, setHovered] = useState<string | null>(null);
  const colors = useMemo(() => slices.map(({ color }) => color), [slices]);
  // Hovering renders the figure anew but leaves `slices` as it is, so the paths are not worked out
  // again; a parent that passes a new array each time loses this.
  const ring = useMemo(() => drawRing(slices), [slices]);
  // Looked up in the present list, so the id of a slice that has since gone counts as no hover,
  // and nothing stays faint because of it.
  const hovered = slices.find(({ id }) => id === hoveredId);
  // The hovered slice goes before `total`, and `total` before the sum. `total` is shown as given,
  // while the other two pass through `fmtValue`.
  const told = hovered ? fmtValue(hovered.value) : (total ?? fmtValue(sum(slices.map(({ value }) => value))));
  // Hovering outranks the choice: a chosen slice is faint too while the pointer is on another.
  // With nothing hovered and nothing chosen, no slice is faint.
  const isFaint = (id: string) => (hovered ? id !== hoveredId : selected.length > 0 && !selected.includes(id));
  const leave = () => setHovered(null);
  // Room for the longest single word, at half an em a letter: "In progress" splits into 2 and 8
  // letters, which gives 4em. React's style type does not know custom properties, hence the cast.
  const legendStyle = {
    '--word-width': `${0.5 * longest(slices.flatMap(({ label }) => label.split(/[\s-]+/)))}em`,
    '--value-width': `${longest(slices.map(({ value }) => fmtValue(value)))}ch`,
  } as CSSProperties;
  return (
    <figure className="chart donut">
      <ChartDrawing box={donutBox} label={slices.map(({ label, value }) => `${label} ${fmtValue(value)}`).join(', ')}>
        <Hatchings chart={chart} colors={colors} />
        {ring.map(({ slice: { id, color }, path }) => (
          // biome-ignore lint/a11y/noStaticElementInteractions: the buttons of the legend do the same by keyboard
          <path
            key={id}
            className={classNames(onPick && 'pickable', isFaint(id) && 'faint')}
            d={path}
            style={{ fill: fillOf(chart, color, colors) }}
            onPointerEnter={() => setHovered(id)}
            onPointerLeave={leave}
            onClick={onPick && (() => onPick(id))}
          />
        ))}
        <text
          className="donut-total"
          x={donutCenter}
          y={donutCenter + 3}
          textAnchor="middle"
          style={{ fontSize: sizeInRing(told) }}
        >
          {told}
        </text>
        <text x={donutCenter} y={donutCenter + 16} textAnchor="middle">
          {hovered ? sliceShare(hovered, slices) : caption}
        </text>
      </ChartDrawing>
      <ul className="donut-legend" style={legendStyle} onPointerLeave={leave}>
        {slices.map(({ id, label, value, color }) => {
          const rowClass = classNames('chart-row', id === hoveredId && 'on');
          const row = (
            <>
              <BarSample fill={fillOf(chart, color, colors)} />
              <span>{label}</span>
              <b>{fmtValue(value)}</b>
            </>
          );
          // Rows only set the hovered id; the list around them clears it, so moving from row to
          // row does not end the hover. A slice of 0 has a row but no path, so hovering its row
          // fades the whole ring.
          return (
            <li key={id} onPointerEnter={() => setHovered(id)}>
              {onPick ? (
                <button
                  type="button"
                  className={rowClass}
                  aria-pressed={selected.includes(id)}
                  title={label}
                  onClick={() => onPick(id)}
                >
                  {row}
                </button>
              ) : (
                <span className={rowClass} title={label}>
                  {row}
                </span>
              )}
            </li>
          );
        })}
      </ul>
    </figure>
  );
}

function longest(texts: readonly string[]): number {
  return texts.reduce((most, { length }) => Math.max(most, length), 0);
}
