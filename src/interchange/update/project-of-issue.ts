import { splitProjects } from '../../core/merged-projects/split';
import { countNamed } from '../../core/schedule/counterparts';
import { hasIdOf, isCalledLike } from '../../core/schedule/names-in-files';
import type { Schedule } from '../../core/schedule/schedule';

/** An open project by itself, with the key that it is open under together with others. */
interface OpenProject {
  key: string | null;
  schedule: Schedule;
}

/**
 * The open project that a file is an issue of: the one with its Project ID, else one whose last issue had that, else the one that
 * has most of its activities.
 */
export function projectOfIssue(open: Schedule, issue: Schedule): OpenProject {
  const { projects } = open;
  if (!projects?.length) return { key: null, schedule: open };
  const likeness = ({ schedule }: OpenProject) =>
    schedule.projectCode === issue.projectCode
      ? Infinity
      : countNamed(schedule, issue) +
        (hasIdOf(schedule, issue) ? issue.activities.length : 0) +
        (isCalledLike(schedule, issue) ? 0.5 : 0);
  return splitProjects(open)
    .map(({ schedule }, place): OpenProject => ({ key: projects[place].key, schedule }))
    .reduce((likeliest, other) => (likeness(other) > likeness(likeliest) ? other : likeliest));
}
