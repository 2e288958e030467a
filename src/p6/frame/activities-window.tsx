import { ErrorBoundary } from '../../ui/error-boundary';
import { BottomPane } from '../bottom/bottom-pane';
import { ActivityTable } from '../table/activity-table';
import { LayoutBar } from './layout-bar';

/** The layout bar, the activity table with its chart, and the bottom pane. */
export function ActivitiesWindow() {
  return (
    <>
      <LayoutBar />
      <div className="p6-upper">
        <ErrorBoundary>
          <ActivityTable />
        </ErrorBoundary>
      </div>
      <BottomPane />
    </>
  );
}
