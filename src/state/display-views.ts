/** What a display window can show, with the name and the use of each view. */
export const displayViews = [
  { id: 'activities', label: 'Activities (table + Gantt)', hint: 'The P6 activity table with its Gantt chart' },
  { id: 'table', label: 'Activity table', hint: 'Columns only: good for a portrait monitor' },
  { id: 'gantt', label: 'Gantt chart', hint: 'Bars, relationships and the data date line' },
  {
    id: 'progress',
    label: 'Update progress sheet',
    hint: 'Status, actual dates, % complete and remaining duration, editable',
  },
  { id: 'details', label: 'Activity details', hint: 'All detail tabs for the activity selected in any window' },
  { id: 'network', label: 'Activity Network', hint: 'Logic diagram; click a box to select it everywhere' },
  { id: 'trace', label: 'Trace Logic', hint: 'Predecessors and successors of the selected activity' },
  { id: 'resourceUsage', label: 'Resource Usage Spreadsheet', hint: 'Units or cost per month or week' },
  { id: 'activityUsage', label: 'Activity Usage Spreadsheet', hint: 'Units or cost per activity and period' },
  { id: 'resourceProfile', label: 'Resource Usage Profile', hint: 'Resource histogram' },
  { id: 'earnedValue', label: 'Earned value and S-curves', hint: 'PV, EV, AC, SPI, CPI' },
  { id: 'dashboard', label: 'Dashboards', hint: 'Any dashboard, updating as the schedule changes' },
  { id: 'wbs', label: 'WBS', hint: 'Work breakdown structure editor' },
  { id: 'assignments', label: 'Assignments', hint: 'Every resource assignment' },
  { id: 'issues', label: 'Issues', hint: 'Issue register' },
  { id: 'risks', label: 'Risks', hint: 'Risk register' },
] as const;

/**
 * The union of the ids above, such as 'activities' | 'table'. It follows the list by itself,
 * because "as const" keeps each id as a literal; without that, it would be plain string and no
 * misspelt id would be caught.
 */
export type DisplayViewId = (typeof displayViews)[number]['id'];

/** The name of a view; the id itself when there is no such view. */
export function displayViewLabel(id: string): string {
  // Takes any text, since a kept display setup is read with whatever text it has as its view. The
  // comparison is exact: 'gantt' gives "Gantt chart", while 'Gantt' finds nothing, so the optional
  // chaining yields undefined and the text itself comes back.
  return displayViews.find((view) => view.id === id)?.label ?? id;
}
