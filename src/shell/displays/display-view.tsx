/*
 * Maps the id of a view to the component that draws it, for a window that shows one view at a
 * time. The table of views is typed by DisplayViewId, so an id without an entry does not compile.
 * DisplayView takes any string, looks it up there and falls back to a short message.
 */
import { type ReactElement, Suspense } from 'react';
import { AssignmentsWindow } from '../../p6/assignments/assignments-window';
import { ActivityNetwork } from '../../p6/network/activity-network';
import { TraceLogicPane } from '../../p6/network/trace-logic-pane';
import { RegisterWindow } from '../../p6/registers/register-window';
import { ActivityTable } from '../../p6/table/activity-table';
import { ActivityUsageSpreadsheet, ResourceUsageSpreadsheet } from '../../p6/usage/usage-spreadsheet';
import { WbsWindow } from '../../p6/wbs/wbs-window';
import { ActivityEditor, type DetailSection } from '../../panes/activity/activity-editor';
import { EarnedValueView } from '../../panes/analysis/earned-value-view';
import { ResourceProfileView } from '../../panes/analysis/resource-profile-view';
import { OfProject } from '../../panes/of-project';
import type { DisplayViewId } from '../../state/display-views';
import { latePart } from '../../ui/late-part';

/**
 * The import stands inside the function, so loading this module does not load the dashboards too.
 * The Suspense around the page shows nothing while they arrive.
 */
const DashboardsPage = latePart(async () => (await import('../../dashboards/page/dashboards-page')).DashboardsPage);

const displayDetailSections: readonly DetailSection[] = [
  'general',
  'status',
  'dates',
  'predecessors',
  'successors',
  'resources',
  'codes',
  'steps',
  'notebook',
  'udf',
];

/** Made anew for each drawing, so that they follow the preferences. */
const views: Record<DisplayViewId, () => ReactElement> = {
  // These four draw the same component. What sets them apart is the layout, which has to be chosen
  // when the window changes to one of them.
  activities: () => <ActivityTable />,
  table: () => <ActivityTable />,
  gantt: () => <ActivityTable />,
  progress: () => <ActivityTable />,
  details: () => (
    <div className="display-details">
      <ActivityEditor bare only={displayDetailSections} />
    </div>
  ),
  network: () => <ActivityNetwork />,
  trace: () => <TraceLogicPane isPrinted />,
  resourceUsage: () => <ResourceUsageSpreadsheet />,
  activityUsage: () => <ActivityUsageSpreadsheet />,
  resourceProfile: () => <ResourceProfileView isPrinted />,
  earnedValue: () => <EarnedValueView />,
  // The page fills the whole window here, so closing it closes the window.
  dashboard: () => (
    <Suspense>
      <DashboardsPage onClose={() => window.close()} />
    </Suspense>
  ),
  wbs: () => <OfProject view={WbsWindow} />,
  assignments: () => <OfProject view={AssignmentsWindow} />,
  issues: () => <RegisterWindow kind="issues" />,
  risks: () => <RegisterWindow kind="risks" />,
};

/** The views that are arrangements of the activity table, each with a layout to begin with. */
export const tableViews: readonly string[] = ['activities', 'table', 'gantt', 'progress'] satisfies DisplayViewId[];

/** One view of the open project. */
export function DisplayView({ view }: { view: string }) {
  // Only own keys count: a name such as 'toString' would otherwise be found on the prototype and
  // called as if it were a view.
  return Object.hasOwn(views, view) ? views[view as DisplayViewId]() : <p className="empty">Unknown view.</p>;
}
