import { type EpsPath, epsPathOf } from '../../core/company/eps-path';
import { defaultPriority } from '../../core/edits/project-details';
import { countedActivities } from '../../core/schedule/counted';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { type FiguresRead, quickFigures } from '../../storage/stored-schedules';

/** What the list of a place does not tell of a project: its schedule has to be read for it. */
interface ProjectExtras {
  eps: EpsPath;
  /** The stored id of the project that it is a working copy of. */
  reflectionOf: string | null;
  activities: number;
  priority: number;
  baseline: string;
  baselineDate: number | null;
}

/** A stored project as the window shows it. */
export interface ProjectListRow extends Pick<ProjectListEntry, 'id' | 'code' | 'name'> {
  /** None until it has been read. */
  extras: ProjectExtras | undefined;
  /** Where it stands, which may not be yet where it is filed; none for one that stands apart, as that is not known. */
  eps: EpsPath | undefined;
}

export function extrasOf(schedule: Schedule): ProjectExtras {
  const { activities, baselineInfo, reflectionOf, strategicPriority, dataDate } = schedule;
  return {
    eps: epsPathOf(schedule),
    reflectionOf: reflectionOf?.dbId ?? null,
    activities: countedActivities(activities).length,
    priority: strategicPriority ?? defaultPriority,
    baseline: baselineInfo?.name ?? '<Current Project>',
    baselineDate: baselineInfo?.dataDate ?? dataDate,
  };
}

export const projectExtras = quickFigures(extrasOf);

const withoutSchedule: ProjectExtras = {
  eps: [],
  reflectionOf: null,
  activities: 0,
  priority: defaultPriority,
  baseline: '<Current Project>',
  baselineDate: null,
};

/** The rows of a list. They move where their projects are filed all at once, when nothing is left to read. */
export function listRows(
  entries: readonly ProjectListEntry[],
  { figures, left }: FiguresRead<ProjectExtras>,
  before: readonly ProjectListRow[] = [],
): ProjectListRow[] {
  const places = new Map(left > 0 ? before.map((row) => [row.id, row.eps]) : []);
  return entries.map(({ id, code, name }) => {
    const read = figures.get(id);
    const extras = read === null ? withoutSchedule : read;
    return { id, code, name, extras, eps: places.has(id) ? places.get(id) : extras?.eps };
  });
}
