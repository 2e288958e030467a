import { chosenValues, slicedDimension, toggleSliceValue } from '../../core/reports/progress/slices';
import { donutContent } from '../../core/reports/widgets/charts/donut';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import { Donut } from '../charts/donut';
import type { WidgetProps } from './widget-props';

/** Activities by their state, or the weight of each group. A click on a group chooses it for the dashboard too. */
export function DonutWidget({ widget, schedule, slices, onSlices }: WidgetProps) {
  const dimension = slicedDimension(schedule, slices, widgetGrouping(widget).dimension);
  const { missing, ...ring } = donutContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  if (widget.split !== 'weight') return <Donut {...ring} />;
  return (
    <Donut
      {...ring}
      selected={chosenValues(slices, dimension)}
      onPick={onSlices && ((group) => onSlices(toggleSliceValue(slices, dimension, group)))}
    />
  );
}
