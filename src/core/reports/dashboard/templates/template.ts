import { makeId } from '../../../../basics/ids';
import type { FigureRow, Widget } from '../../widget';
import type { Dashboard } from '../dashboard';

/** A dashboard that a new one can start from. */
export interface DashboardTemplate {
  id: string;
  name: string;
  hint: string;
  /** A new dashboard for a stored project, or for whichever is open. */
  make: (projectId: string | null) => Dashboard;
}

interface TemplateContent {
  id: string;
  name: string;
  hint: string;
  dashboard: Pick<Dashboard, 'name' | 'theme' | 'page' | 'slices'>;
  /** What each widget has unless it says otherwise. */
  common: Pick<Widget, 'w' | 'h' | 'basis'>;
  widgets: readonly (Partial<Widget> & Pick<Widget, 'kind' | 'title'>)[];
}

/** A template whose dashboards share nothing with each other. */
export function template({ id, name, hint, dashboard, common, widgets }: TemplateContent): DashboardTemplate {
  return {
    id,
    name,
    hint,
    make: (projectId) => ({
      id: makeId('dash'),
      projectId,
      updatedAt: new Date().toISOString(),
      ...structuredClone(dashboard),
      widgets: widgets.map((widget) => ({ id: makeId('w'), ...common, ...structuredClone(widget) })),
    }),
  };
}

/** Lines of key figures, each a label with its metric; those without one are for typing. */
export function figureRows(...rows: readonly (readonly [label: string, metric?: string])[]): FigureRow[] {
  return rows.map(([label, metric = null]) => ({ label, metric, value: '' }));
}
