import { emptyPresentation } from '../core/model/records';
import type { Schedule } from '../core/schedule/schedule';
import { type ProjectStoreState, projectStore } from '../state/project-store';

type ModelParts = Pick<
  ProjectStoreState,
  'links' | 'rules' | 'profiles' | 'segments' | 'groups' | 'paths' | 'presentation' | 'modelFileName'
>;

/**
 * Opens another project in the place of the present one, which no stored project belongs to yet. Model parts that are
 * not given stay, but for what hangs on the old activities.
 */
export function replaceProject(schedule: Schedule | null, parts: Partial<ModelParts> = {}): void {
  const { setSchedule, setSegments, setGroups } = projectStore.getState();
  const { segments, groups, ...others } = parts;
  setSchedule(schedule);
  projectStore.setState({
    links: [],
    paths: [],
    presentation: emptyPresentation,
    ...others,
    lastUpdate: null,
    scheduleReport: null,
    currentProjectId: null,
    currentVersion: null,
  });
  if (segments) setSegments(segments);
  if (groups) setGroups(groups);
}
