/*
 * Writes out the settings that a widget leaves open. usualSettings gives a value for each of them,
 * some fixed and some dependent on the kind, the metric or the schedule, and completeSettings lays
 * the widget over these.
 */
import type { Schedule } from '../../schedule/schedule';
import { latelyDays, soonDays } from '../lists/activity-tests';
import { usualRiskFloatDays } from '../lists/milestone-rows';
import { projectMeasure } from '../metrics/project-figures';
import type { Widget, WidgetSettings } from '../widget';
import { usualQuantityKey } from './charts/quantity-curve';
import { progressBasis } from './figures/gauge';
import { widgetBasis } from './widget-basis';

/** A widget that says all that can be chosen from a list, and some more. */
export type CompleteSettings = Widget & Required<Pick<WidgetSettings, keyof ReturnType<typeof usualSettings>>>;

/** A widget with what its card goes by wherever it does not say. */
export function completeSettings(widget: Widget, schedule: Schedule | null): CompleteSettings {
  // The widget is spread last so that its own settings win. An open setting has to be absent: a
  // key that holds undefined would overwrite the default.
  return { ...usualSettings(widget, schedule), ...widget };
}

function usualSettings(widget: Widget, schedule: Schedule | null) {
  // An unset metric counts as 'spi', so a bare gauge is no progress dial and takes its basis from
  // widgetBasis.
  const { kind, metric = 'spi' } = widget;
  const isProgressDial = kind === 'gauge' && metric === 'percentComplete';
  return {
    metric,
    measure: schedule ? projectMeasure(schedule) : 'cost',
    basis: isProgressDial && schedule ? progressBasis(schedule, widget) : widgetBasis(widget),
    dimension: 'wbs1',
    days: kind === 'milestones' ? usualRiskFloatDays : metric === 'ppc' ? latelyDays : soonDays,
    filter: 'critical',
    split: 'status',
    totalLabel: 'TOTAL',
    step: 'month',
    cutoff: 'datadate',
    weeks: 3,
    cardCols: 3,
    fit: 'contain',
    slicerStyle: 'buttons',
    quantityKey: usualQuantityKey,
  } satisfies WidgetSettings;
}
