/*
 * Lists the main facts of the open project as pairs of title and value, drawn from the schedule in
 * the store and the statistics computed from it.
 */
import { countedActivities } from '../../core/schedule/counted';
import { statusDateOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { computeProjectStatistics } from '../../core/tasks/project/statistics';
import { formatWeekdayDateOrNA } from '../../core/tasks/texts/date-text';
import { projectStore } from '../../state/project-store';

const sources: Partial<Record<string, string>> = { mspdi: 'Microsoft Project XML', xer: 'Primavera P6 XER' };

/** What the open project is and how it stands. */
export function ProjectFacts() {
  // Following the schedule keeps the list current when it is replaced; without one, nothing is
  // rendered.
  const schedule = projectStore.useValue((state) => state.schedule);
  return (
    schedule && (
      <dl className="bs-facts">
        {factsOf(schedule).map(([title, value]) => (
          <div key={title}>
            <dt>{title}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    )
  );
}

/**
 * The titles serve as React keys, so each may occur only once.
 */
function factsOf(schedule: Schedule): [title: string, value: string | number][] {
  const { projectName, projectCode, activities, sourceFormat } = schedule;
  const { current, percentComplete } = computeProjectStatistics(schedule);
  // For the source, 'xer' gives 'Primavera P6 XER', a format missing from the table shows its own
  // name, and none at all gives 'Vantrel'.
  return [
    ['Title', projectName],
    ['Project', projectCode],
    ['Start Date', formatWeekdayDateOrNA(current.start)],
    ['Finish Date', formatWeekdayDateOrNA(current.finish)],
    ['Status Date', formatWeekdayDateOrNA(statusDateOf(schedule))],
    ['% Complete', `${percentComplete}% by duration`],
    ['Tasks', countedActivities(activities).length],
    ['Source', sourceFormat ? (sources[sourceFormat] ?? sourceFormat) : 'Vantrel'],
  ];
}
