import { aText, listOf, oneOf, recordWith, type Shape } from '../../../basics/shapes';
import { groupedCodeType, type TrackingGroup } from './tracking-bands';
import { type TrackingMetricKey, trackingMetrics } from './tracking-metrics';

export type TrackingView = 'table' | 'gantt' | 'bars';

/** How the projects are shown, under a name. */
export interface TrackingLayout {
  name: string;
  view: TrackingView;
  group: TrackingGroup;
  /** What the bar chart shows. */
  metric: TrackingMetricKey;
  /** The id of a portfolio; empty for all projects. */
  portfolio: string;
}

/** The layouts that everyone has; the first is shown to whoever has kept none. */
export const builtInTrackingLayouts: readonly [TrackingLayout, ...TrackingLayout[]] = [
  { name: 'Project Table by EPS', view: 'table', group: 'eps', metric: 'earnedPct', portfolio: '' },
  { name: 'Project Gantt by EPS', view: 'gantt', group: 'eps', metric: 'earnedPct', portfolio: '' },
  { name: 'Project Bar Chart – % Complete', view: 'bars', group: 'none', metric: 'earnedPct', portfolio: '' },
  {
    name: 'Project Bar Chart – Finish Variance',
    view: 'bars',
    group: 'none',
    metric: 'finishVarianceDays',
    portfolio: '',
  },
];

const aGroup: Shape<TrackingGroup> = (value) => {
  const group = aText(value) as TrackingGroup | undefined;
  return group === 'none' || group === 'eps' || (group && groupedCodeType(group)) ? group : undefined;
};

const aLayout = recordWith<TrackingLayout>(
  {
    name: (value) => aText(value)?.trim() || undefined,
    view: oneOf(['table', 'gantt', 'bars']),
    group: aGroup,
    metric: oneOf(trackingMetrics.map(({ key }) => key)),
    portfolio: aText,
  },
  ['name', 'view'],
  () => ({ group: 'none', metric: trackingMetrics[0].key, portfolio: '' }),
);

/** The layouts of a value from outside, without what is none. */
export function trackingLayoutsOf(value: unknown): TrackingLayout[] {
  return listOf(aLayout)(value) ?? [];
}

/** The layouts with one more at their end, in the place of those of its name. */
export function withTrackingLayout(layouts: readonly TrackingLayout[], layout: TrackingLayout): TrackingLayout[] {
  return [...withoutTrackingLayout(layouts, layout.name), layout];
}

export function withoutTrackingLayout(layouts: readonly TrackingLayout[], name: string): TrackingLayout[] {
  return layouts.filter((layout) => layout.name !== name);
}
