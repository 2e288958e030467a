/*
 * Turns a project into pairs of title and text and hands them to a table. The figures come from
 * what countedSchedule returns, not straight from the project passed in.
 */
import { remembered } from '../../basics/remembered';
import { formatNumber } from '../../core/fields/display';
import type { Activity } from '../../core/schedule/activity';
import { countedSchedule } from '../../core/schedule/counted';
import type { Schedule } from '../../core/schedule/schedule';
import { FactTable } from '../../panes/dialog/fact-table';

/** How much the project holds. */
export function ProjectSummary({ project }: { project: Schedule }) {
  const {
    activities,
    relationships,
    wbs,
    resources,
    assignments,
    baselines = [],
    sourceFormat,
  } = countedSchedule(project);
  const facts: [title: string, value: string][] = [
    ['Activities', `${formatNumber(activities.length)} ${statusCounts(activities)}`],
    ['Relationships', formatNumber(relationships.length)],
    ['WBS elements', formatNumber(wbs.length)],
    ['Resources / assignments', `${formatNumber(resources.length)} / ${formatNumber(assignments.length)}`],
    ['Stored baselines', formatNumber(baselines.length)],
    ['Source', sourceFormat ?? '—'],
  ];
  return <FactTable facts={facts} />;
}

/**
 * The keys are tallied and then read back by position, so their order must match the three names
 * taken from Object.values. Two activities not started, one in progress and none complete give "(2
 * not started, 1 in progress, 0 completed)".
 */
const statusCounts = remembered((activities: readonly Activity[]) => {
  const counts = { 'not-started': 0, 'in-progress': 0, complete: 0 };
  for (const { status } of activities) counts[status]++;
  const [waiting, running, done] = Object.values(counts).map(formatNumber);
  return `(${waiting} not started, ${running} in progress, ${done} completed)`;
});
