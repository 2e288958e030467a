import type { ReactNode } from 'react';
import { ResourceProfileView } from '../../panes/analysis/resource-profile-view';
import type { MspViewId } from '../../state/msp-ui-store';
import { TaskSheetGrid } from '../sheet/task-sheet-grid';

interface MspView {
  id: MspViewId;
  /** Stands beside the view. */
  title: string;
  content: ReactNode;
}

export const mspViews: readonly MspView[] = [
  { id: 'gantt', title: 'GANTT CHART', content: <TaskSheetGrid /> },
  { id: 'tracking', title: 'TRACKING GANTT', content: <TaskSheetGrid tracking /> },
  { id: 'task-sheet', title: 'TASK SHEET', content: <TaskSheetGrid chart={false} /> },
  { id: 'resource-graph', title: 'RESOURCE GRAPH', content: <ResourceProfileView /> },
];

export function mspView(view: MspViewId): MspView {
  return mspViews.find(({ id }) => id === view)!;
}

/** A title as menus and printed pages write it: "Gantt Chart". */
export function viewMenuName({ title }: MspView): string {
  return title.toLowerCase().replace(/\b\w/g, (letter) => letter.toUpperCase());
}
