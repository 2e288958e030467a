import { useMemo } from 'react';
import { keyFigures } from '../../core/reports/widgets/figure-rows';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** Figures below each other, each beside its name. */
export function KeyFiguresWidget({ widget, schedule }: WidgetProps) {
  const rows = useMemo(() => keyFigures(schedule, widget), [schedule, widget]);
  if (rows.length === 0) return <p className="muted">Add rows in the widget settings.</p>;
  return (
    <table className="key-figures">
      <tbody>
        {rows.map(({ label, text }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows have no names of their own and hold no state
          <tr key={place}>
            <th scope="row">{label}</th>
            <td>{text}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
