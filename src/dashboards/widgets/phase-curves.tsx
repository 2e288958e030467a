import { formatPercentShort } from '../../core/reports/charts';
import { phaseCurvesFigures } from '../../core/reports/widgets/phase-curves';
import { LineChart } from '../../panes/charts/line-chart';
import { compactBox } from '../../panes/charts/scale';
import './curves.css';
import type { WidgetProps } from './widget-props';

/** A small progress curve for each group of the work. */
export function PhaseCurvesWidget({ widget, schedule }: WidgetProps) {
  const { missing, phases, others, markers } = phaseCurvesFigures(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return (
    <div className="phase-curves">
      {phases.map(({ name, now, lines }, place) => (
        <section key={name}>
          <h4 title={name}>{name}</h4>
          <span className="muted">{now}</span>
          <LineChart
            title=""
            box={compactBox}
            series={lines}
            markers={markers}
            yMax={1}
            fmt={formatPercentShort}
            area={widget.chart === 'area'}
            legend={place === 0 && widget.showLegend !== false}
          />
        </section>
      ))}
      {others > 0 && <p className="muted">{others === 1 ? '1 more group' : `${others} more groups`} not shown.</p>}
    </div>
  );
}
