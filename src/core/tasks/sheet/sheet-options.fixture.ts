import type { MspRowOptions } from './records';

/** The task sheet as it is when the application starts. */
export const sheetOptions: MspRowOptions = {
  collapsed: new Set(),
  filter: 'all',
  custom: null,
  dateRange: null,
  group: 'none',
  sort: { by: 'id', desc: false },
  projectSummary: false,
  summaryTasks: true,
};
