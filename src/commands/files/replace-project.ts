import { emptyPresentation, emptySectionState } from '../../core/model/records';
import { applySegments } from '../../core/model/segments';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { failedSavesStore } from '../../state/failed-saves';
import { freshProject, type ProjectStoreState, projectStore } from '../../state/project-store';
import { haveSameEdits, markAsKept, unsavedWork } from '../../state/unsaved-work';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { notWithThemNote } from './one-project-notes';
import { isBeingSaved, isEachToItsOwn } from './pending-saves';

type OtherParts = Omit<ProjectParts, 'schedule'> &
  Pick<ProjectStoreState, 'baseElements' | 'modelShapes' | 'selectedElements' | 'view3d'>;

/**
 * Opens another project in the place of the present one, which no stored project belongs to yet. Model parts that are
 * not given stay, but for what hangs on the old activities, and a sample's model, which goes with the sample. All changes
 * at once: whoever watches the store never sees parts of one project beside those of another.
 */
export function replaceProject(schedule: Schedule, given: Partial<OtherParts> = {}): void {
  const before = projectStore.getState();
  const parts = { ...(isSampleModel(before) && withoutModel(before)), ...given };
  const { baseElements, segments, groups, ganttFilter } = { ...before, ...parts };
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
    copies: [],
  });
  markAsKept(projectStore.getState());
}

const isSampleModel = ({ modelShapes }: ProjectStoreState) => modelShapes !== null && 'boxes' in modelShapes;

/** What takes the place of a model alone. */
export const noModel = { baseElements: [], modelShapes: null, selectedElements: new Set<string>() };

/** What takes the place of a model and of all that was made for it. */
function withoutModel({ view3d }: ProjectStoreState): Partial<OtherParts> {
  return {
    ...noModel,
    modelFileName: null,
    modelIssue: null,
    segments: [],
    groups: [],
    rules: [],
    view3d: { ...view3d, ...emptySectionState },
  };
}

/**
 * Asks before another project takes the place of one with edits that no place has stored. The action says what is about to
 * happen, as in "Open the sample". It is asked before anything is read, so `limits` can name a case in which less is lost.
 */
export async function mayLeaveProject(action: string, limits = ''): Promise<boolean> {
  const loss = lossByLeaving(limits);
  if (loss === null) return true;
  const code = projectStore.getState().schedule?.projectCode || 'the open project';
  return askBeforeLoss(`${action} in the place of ${code}?\n\n${loss}`);
}

/** What is lost once another project takes the place of the open one, in words; null when nothing is. */
export function lossByLeaving(limits = ''): string | null {
  const project = projectStore.getState();
  const unsaved = unsavedWork(project).filter((work) => !isBeingSaved(project, work));
  if (unsaved.length === 0) return null;
  const isInNotice = failedSavesStore
    .getState()
    .failures.some(({ session, parts }) => session === project.session && haveSameEdits(parts, project));
  if (isInNotice)
    return 'Your changes could not be saved. The notice that says so keeps them, and can save them as a file.';
  if (unsaved.every(({ kind }) => kind === 'last export')) {
    const unsavedExport = 'The open project has not been saved since it was exported.';
    return `${unsavedExport} Save it first, or what you enter here in the meantime may be lost when the file comes back.`;
  }
  const notWithThem = isEachToItsOwn(project, configStore.getState().backend) ? notWithThemNote(unsaved) : [];
  return [`Changes that have not been saved are lost${limits}.`, ...notWithThem].join(' ');
}

/**
 * Whether what has been read may take the place of the open project. The user chose it for the project as it was before the
 * reading, and is asked again when work has been done since.
 */
export async function mayReplace(before: ProjectParts, name: string): Promise<boolean> {
  const project = projectStore.getState();
  if (haveSameEdits(before, project) || unsavedWork(project).length === 0) return true;
  const changed = `The open project has changed while ${name} was being read.`;
  return askBeforeLoss(`${changed}\n\nGo on with it? Cancel keeps the project as it is now.`);
}
