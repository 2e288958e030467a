import { type EpsPath, epsPathOf } from '../../core/company/eps-path';
import { defaultPriority } from '../../core/edits/project-details';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { type FiguresRead, projectFigures } from '../../storage/stored-schedules';

/** What the list of a place does not tell of a project: its schedule has to be read for it. */
export interface ProjectExtras {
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
  /** Where it stands, which may not be yet where it is filed. */
  eps: EpsPath;
}

export function extrasOf(schedule: Schedule): ProjectExtras {
  const { activities, baselineInfo, reflectionOf, strategicPriority, dataDate } = schedule;
  return {
    eps: epsPathOf(schedule),
    reflectionOf: reflectionOf?.dbId ?? null,
    activities: activities.length,
    priority: strategicPriority ?? defaultPriority,
    baseline: baselineInfo?.name ?? '<Current Project>',
    baselineDate: baselineInfo?.dataDate ?? dataDate,
  };
}

export const projectExtras = projectFigures(extrasOf);

const unknownExtras: ProjectExtras = {
  eps: [],
  reflectionOf: null,
  activities: 0,
  priority: defaultPriority,
  baseline: '<Current Project>',
  baselineDate: null,
};

/**
 * The rows of a list. As long as a new version is being read, a project stays as it was in the rows before. Rows move
 * where their projects are filed all at once, when nothing is left to read.
 */
export function listRows(
  entries: readonly ProjectListEntry[],
  { figures, left }: FiguresRead<ProjectExtras>,
  before: readonly ProjectListRow[] = [],
): ProjectListRow[] {
  const known = new Map(before.map((row) => [row.id, row]));
  return entries.map(({ id, code, name }) => {
    const read = figures.get(id);
    const last = known.get(id);
    const unread = left > 0 ? last?.extras : unknownExtras;
    const extras = read === null ? unknownExtras : (read ?? unread);
    const filed = extras?.eps ?? [];
    return { id, code, name, extras, eps: left > 0 ? (last?.eps ?? filed) : filed };
  });
}
