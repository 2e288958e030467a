/*
 * Draws two cumulative lines over the months, with a legend that also tells the figures of the
 * month under the pointer. The place of a row in the list serves as its time: the scale, the
 * points and the hover state all count in row indexes. At least one row is required, as the first
 * and last are read without a check.
 */
import { useState } from 'react';
import { clamp } from '../../basics/numbers';
import type { SpendingPlanRow } from '../../core/cost/budget';
import { formatWholeNumber } from '../../core/fields/display';
import type { ChartSeries } from '../../core/reports/chart-series';
import { ChartFigure } from '../../panes/charts/chart-figure';
import { drawLines } from '../../panes/charts/line-drawing';
import { boxOf, type ChartScale, xOf, yOf } from '../../panes/charts/scale';
import { Swatch } from '../../ui/controls/swatch';

/**
 * The lines, the axis, the hover line and the conversion from pointer to month all use this one
 * box, so they line up.
 */
const box = boxOf(640, 150, { left: 8, right: 8, top: 10, bottom: 18 }, 2);
const planColor = 'var(--accent)';
const costColor = 'var(--p6-remaining)';

/** The spending plan and the cost of the schedule, each summed up from month to month. */
export function SpendingPlanChart({ rows }: { rows: readonly SpendingPlanRow[] }) {
  const [hovered, setHovered] = useState<number | null>(null);
  const last = rows.length - 1;
  // Starting from 1 keeps the top of the scale above zero even when every sum is 0, so heights are
  // not divided by nothing.
  const most = rows.reduce((max, { cumSpending, cumPlanned }) => Math.max(max, cumSpending, cumPlanned), 1);
  // Months are equally wide here, so their places stand for the time.
  const scale: ChartScale = { box, from: 0, to: last, max: most };
  // The id is also the key of the row's figure: it picks which of the two sums becomes the height
  // of each point.
  const series = (id: 'cumPlanned' | 'cumSpending', label: string, color: string): ChartSeries => ({
    id,
    label,
    color,
    points: rows.map(({ [id]: v }, t) => ({ t, v })),
  });
  // Later lines are painted over earlier ones, so the dashed plan must come second. The legend
  // goes through a reversed copy and names the plan first, without disturbing the drawing order.
  const lines = drawLines(
    [
      series('cumPlanned', 'Cumulative at-completion cost', costColor),
      // A plan that was filled from the cost lies upon it, which is seen through the gaps.
      { ...series('cumSpending', 'Cumulative spending plan', planColor), dashed: true },
    ],
    scale,
  );
  const figuresOf = ({ month, cumSpending, cumPlanned }: SpendingPlanRow) =>
    `${month}: plan ${formatWholeNumber(cumSpending)} · planned ${formatWholeNumber(cumPlanned)}`;
  // When the rows become fewer while one is hovered, the index may lie past the end. The month is
  // then undefined, and both its figures and the hover line are left out.
  const month = hovered === null ? undefined : rows[hovered];
  return (
    <ChartFigure
      label="Cumulative spending plan against planned cost"
      inWords={`${rows[0].month} to ${rows[last].month}. ${figuresOf(rows[last])}`}
      box={box}
      onHover={(x) => setHovered(x === null ? null : placeAt(x, last))}
      legend={
        <div className="chart-legend" aria-hidden>
          {lines.toReversed().map(({ series: { id, label, color } }) => (
            <span key={id}>
              <Swatch color={color} />
              {label}
            </span>
          ))}
          {month && <span>{figuresOf(month)}</span>}
        </div>
      }
    >
      <g className="chart-grid">
        <line x1={box.left} x2={box.right} y1={box.bottom} y2={box.bottom} />
      </g>
      {lines.map(({ series: { id, color, dashed, points }, line }) => (
        <g key={id} className="chart-line" style={{ color }}>
          <path d={line} strokeDasharray={dashed ? '9 6' : undefined} />
          {/* A single month has no line to show. */}
          {last === 0 && <circle cx={box.left} cy={yOf(scale, points[0].v!)} r={dashed ? 3 : 5} />}
        </g>
      ))}
      <text x={box.left} y={box.height - 5}>
        {rows[0].month}
      </text>
      {last > 0 && (
        <text x={box.right} y={box.height - 5} textAnchor="end">
          {rows[last].month}
        </text>
      )}
      {month && <HoverLine x={xOf(scale, hovered!)} />}
    </ChartFigure>
  );
}

function HoverLine({ x }: { x: number }) {
  return (
    <g className="chart-crosshair">
      <line x1={x} x2={x} y1={box.top} y2={box.bottom} strokeDasharray="3 3" />
    </g>
  );
}

/** The month that is nearest to a place of the drawing. */
function placeAt(x: number, last: number): number {
  // The share of the width that x has covered is scaled to the last index and rounded. With five
  // months last is 4, so a pointer at 60% gives 2.4 and thus the third month, index 2. Places in
  // the margins are clamped to the first or last month, and a single month always gives 0.
  return clamp(Math.round(((x - box.left) / (box.right - box.left)) * last), 0, last);
}
