import { useRef, useState } from 'react';
import type { Dashboard } from '../../core/reports/dashboard';
import { newWidget, widgetKinds } from '../../core/reports/widgets/widget-kinds';
import { LayoutSwitch } from '../../panes/layout-switch';
import { useLayer } from '../../ui/layers';
import { DashboardCanvas } from '../canvas/dashboard-canvas';
import { useDashboardData } from '../data/use-dashboard-data';
import './page.css';

const allKinds = (): Dashboard => ({
  id: 'all',
  name: 'All',
  projectId: null,
  widgets: widgetKinds.map(newWidget),
  updatedAt: '',
});

/** Reports: the dashboards of the place where projects are kept. */
export function DashboardsPage({ onClose }: { onClose: () => void }) {
  const page = useRef<HTMLDivElement>(null);
  const [dashboard, setDashboard] = useState(allKinds);
  useLayer(page);
  return (
    <div ref={page} className="reports" tabIndex={-1}>
      <header className="reports-topbar">
        <b>Reports</b>
        <LayoutSwitch />
        <button type="button" onClick={onClose}>
          Back to the schedule
        </button>
      </header>
      <DashboardCanvas
        dashboard={dashboard}
        data={useDashboardData(dashboard)}
        editing={false}
        onChange={setDashboard}
        selected={null}
        onSelect={() => {}}
      />
    </div>
  );
}
