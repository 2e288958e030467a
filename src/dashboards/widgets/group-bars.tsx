import { chosenValues } from '../../core/reports/progress/slices';
import { formatPercent } from '../../core/reports/texts';
import { groupBarsFigures, slicesWithGroup } from '../../core/reports/widgets/group-bars';
import { GroupBars } from '../../panes/charts/group-bars';
import type { WidgetProps } from './widget-props';

/** Plan against actual for each group. A click on a group filters the dashboard by it. */
export function GroupBarsWidget({ widget, schedule, slices, onSlices }: WidgetProps) {
  const { dimension = 'wbs1', decimals = 1, showLegend } = widget;
  const { missing, ...bars } = groupBarsFigures(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return (
    <GroupBars
      {...bars}
      fmt={(fraction) => formatPercent(fraction, decimals)}
      legend={showLegend !== false}
      picked={chosenValues(slices, dimension)}
      onPick={onSlices && ((key) => onSlices(slicesWithGroup(slices, dimension, key)))}
    />
  );
}
