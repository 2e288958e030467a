import type { Dashboard } from '../../core/reports/dashboard';
import { DashboardCanvas } from '../canvas/dashboard-canvas';
import { useDashboardData } from '../data/use-dashboard-data';
import { WidgetGallery } from '../inspector/widget-gallery';
import { reportsStore } from '../state/reports-store';
import { DashboardBar } from './dashboard-bar';
import { MessageLine } from './message-line';

/** The dashboard that is read or customised, under its bar. */
export function ShownDashboard({ dashboard }: { dashboard: Dashboard }) {
  const isEditing = reportsStore.useValue((state) => state.isEditing);
  const data = useDashboardData(dashboard);
  return (
    <>
      <DashboardBar dashboard={dashboard} isEditing={isEditing} />
      <MessageLine />
      <div className="reports-stage">
        <DashboardCanvas key={dashboard.id} dashboard={dashboard} data={data} isEditing={isEditing} />
        {isEditing && (
          <aside className="inspector" aria-label="Widget gallery">
            <WidgetGallery />
          </aside>
        )}
      </div>
    </>
  );
}
