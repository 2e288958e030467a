/*
 * Lays out one dashboard: its bar, the messages, the canvas and at most one panel at the side. The
 * stored dashboard goes through useDashboardData, and the bar, canvas and inspector work with the
 * result, while the mail panel also gets the stored one. Editing and selection live in the reports
 * store, whether mails are shown is local.
 */
import { useState } from 'react';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { DashboardCanvas } from '../canvas/dashboard-canvas';
import { useDashboardData } from '../data/use-dashboard-data';
import { EmailReportsPanel } from '../email/email-reports-panel';
import { WidgetInspector } from '../inspector/widget-inspector';
import { reportsStore } from '../state/reports-store';
import { DashboardBar } from './dashboard-bar';
import { MessageLine } from './message-line';

/** The dashboard that is read or customised, under its bar. Mails go by what is stored of it. */
export function ShownDashboard({ stored }: { stored: Dashboard }) {
  const isEditing = reportsStore.useValue((state) => state.isEditing);
  const selected = reportsStore.useValue((state) => state.selectedWidget);
  // Kept while editing, which merely hides the panel, so it is back when editing ends.
  const [showsEmail, setShowsEmail] = useState(false);
  const data = useDashboardData(stored);
  const { dashboard } = data;
  // Null when nothing is selected, and also when the selected id belongs to no widget of this
  // dashboard. The inspector then gets null and the data for an empty widget.
  const widget = dashboard.widgets.find(({ id }) => id === selected) ?? null;
  return (
    <>
      <DashboardBar
        data={data}
        isEditing={isEditing}
        showsEmail={showsEmail}
        onToggleEmail={() => setShowsEmail(!showsEmail)}
      />
      <MessageLine />
      <div className="reports-stage">
        <DashboardCanvas key={dashboard.id} data={data} isEditing={isEditing} />
        {isEditing && <WidgetInspector dashboard={dashboard} widget={widget} schedule={data.rawFor(widget ?? {})} />}
        {showsEmail && !isEditing && (
          <EmailReportsPanel dashboard={stored} shown={data} onClose={() => setShowsEmail(false)} />
        )}
      </div>
    </>
  );
}
