/**
 * Describes the built-in dashboards as plain, read-only data. An entry holds an id, a name and a
 * hint, but no widgets or layout, so adding one here does not give it any content. Name and hint
 * are wording for display, while the id is the value to match on.
 */
export interface DashboardTemplate {
  id: string;
  name: string;
  hint: string;
}

/** The built-in dashboards, in the order in which they are offered. */
export const dashboardTemplates: readonly DashboardTemplate[] = [
  {
    id: 'eppm-summary',
    name: 'Project control – summary',
    hint: 'EPPM style: key dates, weighted %, FTM/UTM, durations, discipline table',
  },
  {
    id: 'eppm-curve',
    name: 'Project control – S-curve',
    hint: 'Weight % curves with monthly histograms, slicers, date slider',
  },
  { id: 'planning', name: 'Planning dashboard', hint: 'Gauges, milestones, look-ahead, E/P/C curves' },
  { id: 'progress', name: 'Progress report (EPC style)', hint: 'Key figures, weighted progress, S-curve' },
  { id: 'status', name: 'Project status', hint: 'KPIs, S-curve, critical and late work' },
  {
    id: 'health',
    name: 'Schedule health and execution',
    hint: 'BEI, CPLI, SPI(t), PPC, on-time starts/finishes and the DCMA 14-point checks',
  },
];
