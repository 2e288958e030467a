/*
 * Draws the chart's header: column titles over the table, then month labels over the bars. Widths
 * and scale come from the same form that the rows use, so titles stand above their cells and
 * months above their dates. `months` cuts the scale into stretches, and `useCellNames` supplies
 * the text shown for each of them.
 */
import { Link2 } from 'lucide-react';
import { type ReactNode, type RefObject, useMemo } from 'react';
import { useCellNames } from '../../panes/gantt/cell-names';
import type { TermSet } from '../../state/terms';
import type { ChartForm } from './gantt-rows';
import { type ColumnKey, months } from './geometry';

const numberColumns: ReadonlySet<ColumnKey> = new Set(['pct', 'tf', 'links']);

interface GanttHeadProps {
  terms: TermSet;
  form: ChartForm;
  pane: RefObject<HTMLElement | null>;
}

/** The column titles and the months above the bars. */
export function GanttHead({ terms, form, pane }: GanttHeadProps) {
  // Key, visible title and optional hint. The columns themselves are chosen below by
  // `form.columns`, while this list fixes their order, which must stay that of the cells in a row.
  const titles: [ColumnKey, ReactNode, string?][] = [
    ['code', terms.activityId],
    ['name', 'Name', 'The task name'],
    ['start', 'Start'],
    ['finish', 'Finish'],
    ['pct', '%', terms.percentComplete],
    ['tf', 'TF', `${terms.totalFloat} (days)`],
    ['links', <Link2 key="icon" size={13} aria-label="Linked elements" />, 'Linked elements'],
  ];
  const labels = useMemo(() => months(form.scale, form.textScale), [form.scale, form.textScale]);
  // The memo keeps one object until the scale changes, so the hook below is not handed a new value
  // on each render.
  const drawn = useMemo(() => ({ left: 0, width: form.scale.width }), [form.scale]);
  const nameOf = useCellNames({
    letters: '.gantt .gantt-scale',
    margins: 11,
    pane,
    drawn,
    coveredWidth: form.tableWidth,
  });
  return (
    <div className="gantt-head" role="row">
      <div className="gantt-cols" style={{ width: form.tableWidth }}>
        {titles
          .filter(([key]) => form.columns.has(key))
          .map(([key, title, hint]) => (
            <span
              key={key}
              role="columnheader"
              className={numberColumns.has(key) ? 'number' : undefined}
              style={{ width: form.columns.get(key) }}
              title={hint}
            >
              {title}
            </span>
          ))}
      </div>
      <div className="gantt-scale" style={{ width: form.scale.width }}>
        {labels.map((month) => (
          <div key={month.left} style={{ left: month.left, width: month.width }}>
            <span style={{ left: form.tableWidth }}>{nameOf(month)}</span>
          </div>
        ))}
      </div>
    </div>
  );
}
