/*
 * Puts two charts of one content together: lines for the running totals, and bars for what each
 * period adds. Both get the same number format, while the widget's settings for area and legend
 * reach the lines alone.
 */
import { clampWidgetWidth } from '../../core/reports/dashboard/dashboard';
import { progressCurveContent } from '../../core/reports/widgets/charts/progress-curve';
import { LineChart } from '../../panes/charts/line-chart';
import { classNames } from '../../ui/class-names';
import { PeriodBars } from '../charts/period-bars';
import './curves.css';
import type { WidgetProps } from './widget-props';

/** The weighted progress in per cent: the running totals, and what each period adds. */
export function ProgressSCurveWidget({ widget, schedule }: WidgetProps) {
  const { missing, linesTitle, lines, markers, barsTitle, bars, barSeries, fmt } = progressCurveContent(
    schedule,
    widget,
  );
  if (missing) return <p className="muted">{missing}</p>;
  // The clamped width is compared, not the raw one, so the class follows the width after its
  // limits are applied: 8 gets the wide layout, 7 does not.
  return (
    <div className={classNames('progress-curve', clampWidgetWidth(widget.w) >= 8 && 'wide')}>
      <div>
        <LineChart
          title={linesTitle}
          box="fitted"
          series={lines}
          markers={markers}
          yMax={1}
          fmt={fmt}
          area={widget.chart === 'area'}
          legend={widget.showLegend !== false}
        />
        <PeriodBars title={barsTitle} periods={bars} series={barSeries} fmt={fmt} />
      </div>
    </div>
  );
}
