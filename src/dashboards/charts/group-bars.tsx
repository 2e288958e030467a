/*
 * Lists groups as rows of HTML, with one small drawing for the bar of each series. The hatchings
 * lie in a drawing of their own, which the bars and the legend's samples share through one chart
 * id. Rows are buttons where a group can be chosen and plain images in words otherwise; the choice
 * itself is held by the parent, which gets a key through `onPick` and returns `picked`.
 */
import { type CSSProperties, useId, useMemo } from 'react';
import { clamp } from '../../basics/numbers';
import type { ColoredSeries, GroupBarRow } from '../../core/reports/chart-series';
import { totalKey } from '../../core/reports/progress/group-progress';
import { BarSample } from '../../panes/charts/bar-figure';
import { Legend } from '../../panes/charts/chart-figure';
import { classNames } from '../../ui/class-names';
import './group-bars.css';
import { fillOf, Hatchings } from '../../panes/charts/hatching';

interface GroupBarsProps {
  /** Shares of 1, for which there is the room of a bar. */
  rows: readonly GroupBarRow[];
  series: readonly ColoredSeries[];
  /**
   * Also decides the width kept for the values, as that is measured on the formatted texts.
   */
  fmt: (value: number) => string;
  legend?: boolean;
  /** Makes the groups something to choose by. */
  onPick?: ((key: string) => void) | undefined;
  /** The keys of the groups that are chosen. */
  picked?: readonly string[];
}

const none: readonly string[] = [];

/** The values of groups as bars that lie below each other. */
export function GroupBars(props: GroupBarsProps) {
  const { rows, series, fmt, legend = true, onPick, picked = none } = props;
  const chart = useId();
  const colors = useMemo(() => series.map(({ color }) => color), [series]);
  // The percent sign is wider than a digit, and the decimal point narrower.
  const longest = rows.reduce(
    (most, { values }) => series.reduce((own, { id }) => Math.max(own, fmt(values[id] ?? 0).length), most),
    0,
  );
  // Stands after the hooks, since React needs them called in the same order whether or not there
  // are rows.
  if (rows.length === 0) return <p className="muted">No groups to show.</p>;
  return (
    <figure className="chart group-bars" style={{ '--value-width': `${longest + 0.3}ch` } as CSSProperties}>
      {legend && <Legend series={series} sample={({ color }) => <BarSample fill={fillOf(chart, color, colors)} />} />}
      <svg className="group-bars-hatchings" aria-hidden>
        <Hatchings chart={chart} colors={colors} />
      </svg>
      <div className="group-bars-rows">
        {rows.map(({ key, label, values }) => {
          // Tells the whole row in one line, such as "North: Planned 40% · Done 25%". A series
          // without a value in the group is told as 0, just as its bar is drawn.
          const inWords = `${label}: ${series.map(({ id, label }) => `${label} ${fmt(values[id] ?? 0)}`).join(' · ')}`;
          // The total is not a group to filter by, so its row stays plain even when `onPick` is
          // given.
          const isTotal = key === totalKey;
          const isPicked = picked.includes(key);
          // The same for both kinds of row. A value of 0.45 fills 45% of the room; one of 1.2
          // stops at 100% and one below 0 at nothing, while the text beside the bar still tells
          // the value itself.
          const content = (
            <>
              <span className="group-bars-label">{label}</span>
              <span>
                {series.map(({ id, color }) => (
                  <span key={id} className="group-bars-line">
                    <svg aria-hidden>
                      <rect
                        width={`${clamp((values[id] ?? 0) * 100, 0, 100)}%`}
                        height="100%"
                        rx={2}
                        style={{ fill: fillOf(chart, color, colors) }}
                      />
                    </svg>
                    <span>{fmt(values[id] ?? 0)}</span>
                  </span>
                ))}
              </span>
            </>
          );
          // Rows turn faint only once some group is chosen and theirs is not among them, so
          // without a choice all look alike.
          return onPick && !isTotal ? (
            <button
              key={key}
              type="button"
              className={classNames('chart-row', picked.length > 0 && !isPicked && 'faint')}
              aria-pressed={isPicked}
              title={`${inWords} — click to filter the dashboard`}
              onClick={() => onPick(key)}
            >
              {content}
            </button>
          ) : (
            <div
              key={key}
              className={classNames('chart-row', isTotal && 'total')}
              role="img"
              aria-label={inWords}
              title={inWords}
            >
              {content}
            </div>
          );
        })}
      </div>
    </figure>
  );
}
