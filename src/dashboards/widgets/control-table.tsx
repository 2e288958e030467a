/*
 * Draws a table of groups whose rows work as filter switches. The chosen rows are read back from
 * the slices on each render, and a press passes the toggled slices to onSlices, so the widget
 * holds no state of its own.
 */
import { chosenValues, slicedDimension, toggleSliceValue } from '../../core/reports/progress/slices';
import { controlTableContent } from '../../core/reports/widgets/tables/control-table';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import { TableView } from '../tables/table-view';
import type { WidgetProps } from './widget-props';

/** How each group of the work stands; a group filters the dashboard. */
export function ControlTableWidget({ widget, schedule, slices, onSlices }: WidgetProps) {
  const table = controlTableContent(schedule, widget);
  // One dimension serves both for marking rows and for toggling them; with two, a press would
  // change other values than those shown as chosen.
  const dimension = slicedDimension(schedule, slices, widgetGrouping(widget).dimension);
  const chosen = chosenValues(slices, dimension);
  return (
    <TableView
      label="Control table"
      table={table}
      pressHint="Click to filter the dashboard to this row"
      onPress={onSlices && (({ key }) => onSlices(toggleSliceValue(slices, dimension, key)))}
      isChosen={({ key }) => chosen.includes(key)}
    />
  );
}
