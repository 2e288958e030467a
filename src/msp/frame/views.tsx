/*
 * Ties the id of a view to the title, icon and React content it is shown with. The Gantt, tracking
 * and task sheet views are one grid under different props, while most others hand their component
 * to OfProject to be drawn. A caller looks an entry up by id, calls its content function when it
 * draws, and can turn the capitals of the title into menu wording.
 */
import {
  CalendarDays,
  ChartGantt,
  ChartNoAxesCombined,
  ChartNoAxesGantt,
  ClipboardClock,
  IdCard,
  type LucideIcon,
  Sheet,
  UserRoundCog,
  Users,
  Workflow,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { ResourceProfileView } from '../../panes/analysis/resource-profile-view';
import { OfProject } from '../../panes/of-project';
import type { MspViewId } from '../../state/msp-views';
import { CalendarView } from '../month/calendar-view';
import { NetworkDiagramView } from '../network/network-diagram-view';
import { TeamPlannerView } from '../planner/team-planner-view';
import { ResourceSheetView } from '../resources/resource-sheet-view';
import { TaskSheetGrid } from '../sheet/task-sheet-grid';
import { ResourceUsageView } from '../usage/resource-usage-view';
import { TaskUsageView } from '../usage/task-usage-view';

interface MspView {
  id: MspViewId;
  /** Stands beside the view. */
  title: string;
  /**
   * The component itself, not an element, so whoever draws it chooses its props.
   */
  icon: LucideIcon;
  /** Made anew for each drawing, so that it follows the preferences. */
  content: () => ReactNode;
}

const mspViews: readonly MspView[] = [
  { id: 'gantt', title: 'GANTT CHART', icon: ChartGantt, content: () => <TaskSheetGrid /> },
  { id: 'tracking', title: 'TRACKING GANTT', icon: ChartNoAxesGantt, content: () => <TaskSheetGrid tracking /> },
  { id: 'task-sheet', title: 'TASK SHEET', icon: Sheet, content: () => <TaskSheetGrid chart={false} /> },
  { id: 'task-usage', title: 'TASK USAGE', icon: ClipboardClock, content: () => <OfProject view={TaskUsageView} /> },
  { id: 'network', title: 'NETWORK DIAGRAM', icon: Workflow, content: () => <OfProject view={NetworkDiagramView} /> },
  { id: 'calendar', title: 'CALENDAR', icon: CalendarDays, content: () => <OfProject view={CalendarView} /> },
  { id: 'team-planner', title: 'TEAM PLANNER', icon: Users, content: () => <OfProject view={TeamPlannerView} /> },
  {
    id: 'resource-sheet',
    title: 'RESOURCE SHEET',
    icon: IdCard,
    content: () => <OfProject view={ResourceSheetView} />,
  },
  {
    id: 'resource-usage',
    title: 'RESOURCE USAGE',
    icon: UserRoundCog,
    content: () => <OfProject view={ResourceUsageView} />,
  },
  {
    id: 'resource-graph',
    title: 'RESOURCE GRAPH',
    icon: ChartNoAxesCombined,
    content: () => <ResourceProfileView isPrinted />,
  },
];

/**
 * The type does not make the list complete: an id added to MspViewId without an entry still
 * compiles, and this then returns undefined, which fails where the caller first reads a property.
 */
export function mspView(view: MspViewId): MspView {
  return mspViews.find(({ id }) => id === view)!;
}

/** A title as menus and printed pages write it: "Gantt Chart". */
export function viewMenuName({ title }: MspView): string {
  // Lower case has to come first, because the pattern touches only the first letter of a word and
  // would leave the rest in capitals.
  return title.toLowerCase().replace(/\b\w/g, (letter) => letter.toUpperCase());
}
