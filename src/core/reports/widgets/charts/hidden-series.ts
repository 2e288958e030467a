import type { Widget, WidgetKind } from '../../widget';

/** The series that some charts can hide, by the ids that `hiddenSeries` names. */
export const chartSeries: Partial<Record<WidgetKind, readonly (readonly [id: string, label: string])[]>> = {
  scurve: [
    ['pv', 'Planned'],
    ['ev', 'Earned'],
    ['ac', 'Actual'],
    ['fc', 'Forecast'],
  ],
  pscurve: [
    ['plan', 'Plan'],
    ['actual', 'Actual'],
    ['fc', 'Forecast'],
  ],
  phasecurves: [
    ['plan', 'Plan'],
    ['actual', 'Actual'],
    ['fc', 'Forecast'],
  ],
  groupbars: [
    ['plan', 'Plan'],
    ['actual', 'Actual'],
    ['forecast', 'Forecast'],
  ],
  combo: [
    ['baseline', 'Baseline'],
    ['actual', 'Actual'],
    ['remaining', 'Remaining'],
    ['bars', 'Histogram bars'],
  ],
};

/** The series that a widget does not show. */
export function hiddenSeries({ kind, hiddenSeries }: Widget): readonly string[] {
  return hiddenSeries ?? (kind === 'groupbars' ? ['forecast'] : []);
}
