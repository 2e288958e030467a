import { Link2 } from 'lucide-react';
import { type ReactNode, useMemo } from 'react';
import type { TermSet } from '../../state/terms';
import type { ChartForm } from './gantt-rows';
import { type ColumnKey, months } from './geometry';

const numberColumns: ReadonlySet<ColumnKey> = new Set(['pct', 'tf', 'links']);

/** The column titles and the months above the bars. */
export function GanttHead({ terms, form }: { terms: TermSet; form: ChartForm }) {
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
        {labels.map(({ text, left, width }) => (
          <div key={left} style={{ left, width }}>
            <span style={{ left: form.tableWidth }}>{text}</span>
          </div>
        ))}
      </div>
    </div>
  );
}
