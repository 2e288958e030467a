import { emptyPresentation } from '../../core/model/records';
import { applySegments } from '../../core/model/segments';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectParts } from '../../interchange/project-file';
import { isSameWork } from '../../state/amendments';
import { freshProject, type ProjectStoreState, projectStore } from '../../state/project-store';
import { askToConfirm } from '../../ui/dialogs/questions';

type OtherParts = Omit<ProjectParts, 'schedule'> &
  Pick<ProjectStoreState, 'baseElements' | 'modelShapes' | 'selectedElements' | 'view3d'>;

/**
 * Opens another project in the place of the present one, which no stored project belongs to yet. Model parts that are
 * not given stay, but for what hangs on the old activities. All changes at once: whoever watches the store never sees
 * parts of one project beside those of another.
 */
export function replaceProject(schedule: Schedule, parts: Partial<OtherParts> = {}): void {
  const { baseElements, segments, groups, ganttFilter } = { ...projectStore.getState(), ...parts };
  projectStore.setState({
    ...freshProject(schedule),
    // What was looked for in the last project would hide most of this one.
    ganttFilter: { ...ganttFilter, text: '' },
    links: [],
    paths: [],
    presentation: emptyPresentation,
    ...parts,
    elements: applySegments(baseElements, segments, groups),
    lastUpdate: null,
    scheduleReport: null,
    currentProjectId: null,
    currentVersion: null,
    currentPlace: null,
  });
}

/**
 * Whether what has been read may take the place of the open project. The user chose it for the project as it was before the
 * reading, and is asked again when work has been done since.
 */
export async function mayReplace(before: ProjectParts, name: string): Promise<boolean> {
  if (isSameWork(before, projectStore.getState())) return true;
  const changed = `The open project has changed while ${name} was being read.`;
  return askToConfirm(`${changed}\n\nGo on with it? Cancel keeps the project as it is now.`);
}
