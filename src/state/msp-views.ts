type ViewPart = 'sheet' | 'chart' | 'timescale' | 'panes' | 'tasks' | 'newTasks';

const ofTasks = ['panes', 'tasks', 'newTasks'] as const;

/** The views of the Project layout with what each has of the parts that commands work on. */
const viewParts = {
  gantt: ['sheet', 'chart', 'timescale', ...ofTasks],
  tracking: ['sheet', 'chart', 'timescale', ...ofTasks],
  'task-sheet': ['sheet', ...ofTasks],
  'task-usage': ['timescale', ...ofTasks],
  network: ofTasks,
  calendar: ofTasks,
  'team-planner': ['timescale', 'tasks', 'newTasks'],
  'resource-sheet': [],
  'resource-usage': ['timescale', 'tasks'],
  'resource-graph': [],
} satisfies Record<string, readonly ViewPart[]>;

export type MspViewId = keyof typeof viewParts;

/** Whether the view has the task sheet, on which tables, filters and formats work. */
export const showsSheet = hasPart('sheet');

/** Whether the view has the Gantt chart, on whose bars the mouse works. */
export const showsChart = hasPart('chart');

/** Whether the view has a time scale, which can be zoomed. */
export const hasTimescale = hasPart('timescale');

/** Whether the view is one of tasks, around which the timeline and the form of a task can stand. */
export const showsTasks = hasPart('panes');

/** Whether the view shows tasks, and so which of them are selected. */
export const hasTasksInSight = hasPart('tasks');

/** Whether the view shows tasks also while nobody has work on them. */
export const showsNewTasks = hasPart('newTasks');

function hasPart(part: ViewPart): (state: { view: MspViewId }) => boolean {
  return ({ view }) => (viewParts[view] as readonly ViewPart[]).includes(part);
}
