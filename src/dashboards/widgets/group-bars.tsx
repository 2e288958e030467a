/*
 * Draws bars for each group and turns a click on one into a filter. The picked groups and the
 * clicks share one dimension, and the new slices come from withOnlyValue rather than from a toggle
 * as in the control table. Without onSlices the bars get no click handler.
 */
import { chosenValues, slicedDimension, withOnlyValue } from '../../core/reports/progress/slices';
import { groupBarsContent } from '../../core/reports/widgets/charts/group-bars';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import { GroupBars } from '../charts/group-bars';
import type { WidgetProps } from './widget-props';

/** Plan against actual for each group. A click on a group filters the dashboard by it. */
export function GroupBarsWidget({ widget, schedule, slices, onSlices }: WidgetProps) {
  const dimension = slicedDimension(schedule, slices, widgetGrouping(widget).dimension);
  // The note is taken out here because it stands below the chart and must not be spread into its
  // props.
  const { missing, note, ...bars } = groupBarsContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return (
    <>
      <GroupBars
        {...bars}
        legend={widget.showLegend !== false}
        picked={chosenValues(slices, dimension)}
        onPick={onSlices && ((key) => onSlices(withOnlyValue(slices, dimension, key)))}
      />
      {note && <p className="muted">{note}</p>}
    </>
  );
}
