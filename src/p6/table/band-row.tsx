/*
 * Draws one group heading as a table row that is laid out by its place times the row height. The
 * texts come from `bandCells`, the widths from the same columns, and what is closed, totalled or
 * indented from the two stores. A click only changes the project store, and the row then follows
 * the value that it reads from there.
 */
import { memo } from 'react';
import { counted } from '../../basics/texts';
import type { BandRow as Band } from '../../core/layouts/activity-bands';
import { bandStyleAt } from '../../core/layouts/band-styles';
import { totalWidth } from '../../core/layouts/layout-columns';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { bandCells } from './band-cells';
import type { RowLook } from './row-view';
import { showBandMenu } from './table-menus';

/** The heading of a group of activities, which a click closes and opens. */
export const BandRow = memo(function BandRow({ band, place, look }: { band: Band; place: number; look: RowLook }) {
  const { id, depth, label, count } = band;
  const { columns, rowHeight, bandStyles } = look;
  const isCollapsed = projectStore.useValue(({ collapsedWbs }) => collapsedWbs.has(id));
  const hasTotals = p6LayoutStore.useValue(({ layout }) => layout.groupTotals);
  // A layout that says nothing about indenting counts as indented. At depth 2 the label then
  // begins at 4 + 24 = 28 pixels, otherwise at 4.
  const isIndented = p6LayoutStore.useValue(({ layout }) => layout.groupOptions?.indent ?? true);
  // Without band styles this is null, so the row sets no colours or size of its own.
  const style = bandStyles && bandStyleAt(bandStyles, depth);
  const [{ span }, ...others] = bandCells(band, columns, hasTotals);
  return (
    <div
      className={`p6t-row painted band band${Math.min(depth, 5)} gantt-row wbs`}
      style={{
        top: place * rowHeight,
        height: rowHeight,
        background: style?.bg,
        color: style?.fg,
        fontSize: style?.size,
      }}
      title={`${label} · ${counted(count, 'activity')}`}
      role="row"
      aria-rowindex={place + 2}
      aria-level={depth + 1}
      aria-expanded={!isCollapsed}
      onClick={() => projectStore.getState().toggleWbs(id)}
      onContextMenu={(event) => showBandMenu(event, id)}
    >
      <div
        className="p6t-td"
        style={{ width: totalWidth(columns.slice(0, span)), paddingLeft: 4 + (isIndented ? 12 * depth : 0) }}
        role="gridcell"
        aria-colspan={span}
      >
        <span className="p6t-tw" aria-hidden>
          {isCollapsed ? '+' : '−'}
        </span>{' '}
        {label}
      </div>
      {others.map((cell, place) => {
        // This `place` counts the cells after the label, not rows. If the label spans 3 columns,
        // the first of them belongs to `columns[3]`.
        const { id, width } = columns[span + place];
        return (
          <div key={id} className="p6t-td figures" style={{ width }} role="gridcell">
            {cell.text}
          </div>
        );
      })}
    </div>
  );
});
