import { ChartGantt, ChartNoAxesCombined, ChartNoAxesGantt, type LucideIcon, Sheet } from 'lucide-react';
import type { ReactNode } from 'react';
import { ResourceProfileView } from '../../panes/analysis/resource-profile-view';
import type { MspViewId } from '../../state/msp-ui-store';
import { TaskSheetGrid } from '../sheet/task-sheet-grid';

interface MspView {
  id: MspViewId;
  /** Stands beside the view. */
  title: string;
  icon: LucideIcon;
  content: ReactNode;
}

const mspViews: readonly MspView[] = [
  { id: 'gantt', title: 'GANTT CHART', icon: ChartGantt, content: <TaskSheetGrid /> },
  { id: 'tracking', title: 'TRACKING GANTT', icon: ChartNoAxesGantt, content: <TaskSheetGrid tracking /> },
  { id: 'task-sheet', title: 'TASK SHEET', icon: Sheet, content: <TaskSheetGrid chart={false} /> },
  { id: 'resource-graph', title: 'RESOURCE GRAPH', icon: ChartNoAxesCombined, content: <ResourceProfileView /> },
];

export function mspView(view: MspViewId): MspView {
  return mspViews.find(({ id }) => id === view)!;
}

/** A title as menus and printed pages write it: "Gantt Chart". */
export function viewMenuName({ title }: MspView): string {
  return title.toLowerCase().replace(/\b\w/g, (letter) => letter.toUpperCase());
}
