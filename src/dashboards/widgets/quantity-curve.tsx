/*
 * Draws a line chart from the card's schedule together with the model data of the open project.
 * Where the content can't be made, a note takes the chart's place.
 */
import { quantityCurveContent } from '../../core/reports/widgets/charts/quantity-curve';
import { LineChart } from '../../panes/charts/line-chart';
import { isDisplayWindow } from '../../platform/address';
import { projectStore } from '../../state/project-store';
import './curves.css';
import type { WidgetProps } from './widget-props';

/** Display windows do not get the model. */
const keptToMainWindow = "Quantity curves need the project's model: see them in the main window.";

/** How much of the 3D model is in place over time. */
export function QuantityWidget({ widget, schedule }: WidgetProps) {
  // What the store has open is passed beside the card's own schedule, as the two need not be the
  // same project.
  const open = {
    schedule: projectStore.useValue((state) => state.schedule),
    elements: projectStore.useValue((state) => state.elements),
    links: projectStore.useValue((state) => state.links),
    profiles: projectStore.useValue((state) => state.profiles),
  };
  const { missing, series } = quantityCurveContent(schedule, widget, open);
  // The reason is replaced only where something is missing: a display window that does get a
  // series still draws it.
  const note = missing && isDisplayWindow() ? keptToMainWindow : missing;
  return note ? <p className="muted">{note}</p> : <LineChart box="fitted" series={series} />;
}
