import { keyFiguresContent } from '../../core/reports/widgets/figures/key-figures';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** Figures below each other, each beside its name. */
export function KeyFiguresWidget({ widget, schedule }: WidgetProps) {
  const { missing, rows } = keyFiguresContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return (
    <table className="key-figures">
      <tbody>
        {rows.map(({ label, rule, text }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows have no names of their own and hold no state
          <tr key={place}>
            <th scope="row">
              {label} {rule && <small className="muted">{rule}</small>}
            </th>
            <td>{text}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
