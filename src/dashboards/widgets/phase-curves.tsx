/*
 * Draws a grid of small line charts, one for each group. The outer component gets the content or
 * shows why there is none; the inner one measures its place and sets the columns by it. All charts
 * end at 1, so that their heights can be compared, and the first alone carries the legend.
 */
import { useRef } from 'react';
import { type PhaseCurvesContent, phaseCurvesContent } from '../../core/reports/widgets/charts/phase-curves';
import { LineChart } from '../../panes/charts/line-chart';
import { useSize } from '../../ui/use-size';
import './curves.css';
import { evenColumns } from './even-columns';
import type { WidgetProps } from './widget-props';

/** A small progress curve for each group of the work. */
export function PhaseCurvesWidget({ widget, schedule }: WidgetProps) {
  const { missing, ...content } = phaseCurvesContent(schedule, widget);
  // The hooks that measure the place are in Phases, so this early return skips none.
  if (missing) return <p className="muted">{missing}</p>;
  return <Phases {...content} hasArea={widget.chart === 'area'} hasLegend={widget.showLegend !== false} />;
}

interface PhasesProps extends PhaseCurvesContent {
  hasArea: boolean;
  hasLegend: boolean;
}

function Phases({ phases, note, markers, fmt, hasArea, hasLegend }: PhasesProps) {
  const place = useRef<HTMLDivElement>(null);
  const { width } = useSize(place, { width: 960, height: 0 });
  // With 4 groups in 800 pixels, 3 would fit, and evenColumns makes it 2 rows of 2; in 960 pixels
  // all 4 share a row.
  const columns = evenColumns(phases.length, Math.floor(width / leastWidth));
  return (
    <div ref={place} className="phase-curves" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
      {phases.map(({ name, now, lines }, index) => (
        <section key={name}>
          <h4 title={name}>{name}</h4>
          <span className="muted">{now}</span>
          <LineChart
            box="fitted"
            endLabels={false}
            series={lines}
            markers={markers}
            yMax={1}
            fmt={fmt}
            area={hasArea}
            legend={index === 0 && hasLegend}
          />
        </section>
      ))}
      {note && <p className="muted">{note}</p>}
    </div>
  );
}

/**
 * In pixels. A place narrower than this still gets one column, as evenColumns counts with at least
 * 1.
 */
const leastWidth = 240;
