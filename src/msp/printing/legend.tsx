/*
 * Draws the line of signs and names that explains the bars of a printed chart. Task and progress
 * are always listed; critical tasks, baseline and slack follow the switches of the format, and the
 * others depend on the rows or the status date. The rows given decide the entries, so a caller
 * that passes those of the whole view gets the same legend on each page.
 */
import { type Activity, isMilestone } from '../../core/schedule/activity';
import { statusDateOf } from '../../core/schedule/own-project';
import { barColors, type ChartLook } from '../gantt/chart-look';
import type { SheetView } from '../sheet/sheet-view';
import './legend.css';

/** In pixels. */
export const legendHeight = 24;

/** What the bars on paper mean, as far as there are any of a kind. */
export function Legend({ rows, look }: { rows: SheetView['rows']; look: ChartLook }) {
  const { format, isTracking, context } = look;
  // Rows without a task of their own are passed over.
  const hasTask = (test: (task: Activity) => boolean) => rows.some(({ a }) => a !== undefined && test(a));
  // Each condition has to give a real boolean: the filter at the end drops nothing but false, so
  // an undefined would get through and fail where the entries are taken apart.
  const entries = [
    { name: 'Task', mark: 'msp-bar' },
    { name: 'Progress', mark: 'msp-bar', inside: <i className="msp-progress" style={{ width: '100%' }} /> },
    format.criticalTasks && { name: 'Critical task', mark: 'msp-bar critical' },
    hasTask(({ taskMode }) => taskMode === 'manual') && { name: 'Manually scheduled', mark: 'msp-bar manual' },
    hasTask(isMilestone) && { name: 'Milestone', mark: 'msp-milestone' },
    rows.some(({ kind }) => kind === 'wbs') && { name: 'Summary task', mark: 'msp-summary-bar' },
    format.baseline && {
      name: 'Baseline',
      mark: 'msp-baseline',
      beside: hasTask(isMilestone) && <i className="msp-baseline-milestone" />,
    },
    format.slack && { name: 'Slack', mark: 'msp-slack' },
    hasTask(({ deadline }) => deadline != null) && { name: 'Deadline', mark: 'msp-deadline' },
    statusDateOf(context.s) !== null && { name: 'Status date', mark: 'msp-status-date' },
  ].filter((entry) => entry !== false);
  return (
    <ul className={`msp-legend${isTracking ? ' tracking' : ''}`} style={{ height: legendHeight, ...barColors(format) }}>
      {entries.map(({ name, mark, inside, beside }) => (
        <li key={name}>
          <span>
            <i className={mark}>{inside}</i>
            {beside}
          </span>
          {name}
        </li>
      ))}
    </ul>
  );
}
