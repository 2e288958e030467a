import { makeId } from '../../basics/ids';
import { copyDashboard, type Dashboard } from '../../core/reports/dashboard/dashboard';
import { dashboardTemplates, nameFromTemplate, remapTemplateDimensions } from '../../core/reports/dashboard/templates';
import { dimensionOptions } from '../../core/reports/progress/dimensions';
import type { Schedule } from '../../core/schedule/schedule';

/** What the wizard was told: what a dashboard is to be made of, or to be changed to. */
export interface WizardAnswer {
  /** The stored project; null for whichever is open. */
  projectId: string | null;
  baselineId: string | null;
  /** The id of a built-in template, of one of the user's own, or "blank"; absent when a dashboard is set up. */
  template?: string;
  name: string;
  /** The project's schedule, if it could be read. */
  schedule: Schedule | null;
}

/**
 * A new dashboard from a built-in template, whose groups are then those of the schedule, or from one of the user's own;
 * an empty one for any other id. Only one from an own template has a project.
 */
export function dashboardFrom(
  templateId: string,
  ownTemplates: readonly Dashboard[],
  schedule: Schedule | null,
): Dashboard {
  const builtIn = dashboardTemplates.find(({ id }) => id === templateId);
  if (builtIn) {
    const made = builtIn.make(null);
    const groupsByDiscipline = builtIn.id.startsWith('eppm');
    const dimensions = dimensionOptions(schedule).map(({ value }) => value);
    return groupsByDiscipline ? remapTemplateDimensions(made, dimensions) : made;
  }
  const own = ownTemplates.find(({ id }) => id === templateId);
  return own ? copyDashboard(own, nameFromTemplate(own.id, ownTemplates)) : newBlankDashboard();
}

function newBlankDashboard(): Dashboard {
  return {
    id: makeId('dash'),
    name: 'New dashboard',
    projectId: null,
    page: { header: '{project}', subtitle: 'Data date {datadate}' },
    slices: [],
    widgets: [],
    updatedAt: new Date().toISOString(),
  };
}
