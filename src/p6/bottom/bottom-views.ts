import type { ComponentType } from 'react';
import { EarnedValueView } from '../../panes/analysis/earned-value-view';
import { ResourceProfileView } from '../../panes/analysis/resource-profile-view';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { createStore } from '../../ui/create-store';
import { TraceLogicPane } from '../network/trace-logic-pane';
import { ActivityUsageSpreadsheet, ResourceUsageSpreadsheet } from '../usage/usage-spreadsheet';
import { ActivityDetails, FocusActivityName } from './activity-details';

export interface BottomView {
  id: string;
  label: string;
  /** Without it there is no pane. */
  Body?: ComponentType;
  /** What the head of the pane says of it. */
  Caption?: ComponentType;
  /** A profile is looked at for a while: it is chosen in the pane alone, and no layout keeps it. */
  isProfile?: boolean;
}

/** What the bottom pane can show. */
export const bottomPaneViews: readonly BottomView[] = [
  { id: 'details', label: 'Activity Details', Body: ActivityDetails, Caption: FocusActivityName },
  { id: 'resourceProfile', label: 'Resource Usage Profile', Body: ResourceProfileView, isProfile: true },
  { id: 'activityProfile', label: 'Activity Usage Profile', Body: EarnedValueView, isProfile: true },
  { id: 'resourceUsage', label: 'Resource Usage Spreadsheet', Body: ResourceUsageSpreadsheet },
  { id: 'activityUsage', label: 'Activity Usage Spreadsheet', Body: ActivityUsageSpreadsheet },
  { id: 'trace', label: 'Trace Logic', Body: TraceLogicPane },
  { id: 'none', label: 'Nothing' },
];

/** The profile that stands in the place of the layout's view until another view is chosen or the pane is left. */
export const bottomProfileStore = createStore(() => ({ profile: null as string | null }));

/** Puts one of its views into the bottom pane. */
export function showOnBottom(wanted: string): void {
  const { id, isProfile } = bottomViewOf(wanted);
  bottomProfileStore.setState({ profile: isProfile ? id : null });
  p6LayoutStore.getState().set({ lower: isProfile ? 'details' : id });
}

/** The view that a layout names; the details when there is no such view. */
export function bottomViewOf(lower: string): BottomView {
  return bottomPaneViews.find(({ id }) => id === lower) ?? bottomPaneViews[0];
}
