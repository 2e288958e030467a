import type { Widget } from '../widget';
import type { Dashboard } from './dashboard';
import { controlCurve } from './templates/control-curve';
import { controlSummary } from './templates/control-summary';
import { scheduleHealth } from './templates/health';
import { planningDashboard } from './templates/planning';
import { progressReport } from './templates/progress';
import { projectStatus } from './templates/status';
import type { DashboardTemplate } from './templates/template';

/** The built-in dashboards, in the order in which they are offered. */
export const dashboardTemplates: readonly DashboardTemplate[] = [
  controlSummary,
  controlCurve,
  planningDashboard,
  progressReport,
  projectStatus,
  scheduleHealth,
];

/** What a dashboard is called that is made from a built-in template, from one of the user's own, or from none. */
export function nameFromTemplate(templateId: string, ownTemplates: readonly Dashboard[]): string {
  const isIt = ({ id }: { id: string }) => id === templateId;
  const own = ownTemplates.find(isIt)?.name.replace(/ \(template\)$/, '');
  return dashboardTemplates.find(isIt)?.name ?? own ?? 'New dashboard';
}

/**
 * A dashboard whose slicers, control table and weights group by the project's own fields, where it has one of the name:
 * "Discipline" by a user field or an activity code that is called so. Takes the values of `dimensionOptions`.
 */
export function remapTemplateDimensions(dashboard: Dashboard, dimensions: readonly string[]): Dashboard {
  const namesake = (name: string) => {
    const isCalled = (wanted: string) => (dimension: string) => dimension.toLowerCase() === wanted.toLowerCase();
    return (
      dimensions.find(isCalled(`user:${name}`)) ??
      dimensions.find(isCalled(`code:${name}`)) ??
      dimensions.find((dimension) => dimension.toLowerCase().endsWith(`:${name.toLowerCase()}`))
    );
  };
  const widgets = dashboard.widgets.map((widget) => {
    const name = groupName(widget);
    return name === null ? widget : { ...widget, dimension: namesake(name) ?? widget.dimension ?? 'wbs1' };
  });
  return { ...dashboard, widgets };
}

/** What the groups of a widget are called; null for one that stays as it is. */
function groupName({ kind, title, split }: Widget): string | null {
  if (kind === 'slicer') return title;
  return kind === 'controltable' || (kind === 'donut' && split === 'weight') ? 'Discipline' : null;
}
