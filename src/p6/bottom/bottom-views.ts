import type { ComponentType } from 'react';
import { ActivityDetails, FocusActivityName } from './activity-details';

export interface BottomView {
  id: string;
  label: string;
  /** Without it there is no pane. */
  Body?: ComponentType;
  /** What the head of the pane says of it. */
  Caption?: ComponentType;
}

/** What the bottom pane can show. */
export const bottomPaneViews: readonly BottomView[] = [
  { id: 'details', label: 'Activity Details', Body: ActivityDetails, Caption: FocusActivityName },
  { id: 'none', label: 'Nothing' },
];

/** The view that a layout names; the details when there is no such view. */
export function bottomViewOf(lower: string): BottomView {
  return bottomPaneViews.find(({ id }) => id === lower) ?? bottomPaneViews[0];
}
