import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { asOneProject } from '../../core/merged-projects/one-project';
import { makeReflection, mergeReflectionInSteps, type ReflectionDiff } from '../../core/merged-projects/reflection';
import type { Schedule } from '../../core/schedule/schedule';
import { makeProjectFile, type ProjectFile, projectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { VersionConflictError } from '../../storage/backend';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { runInSteps } from '../../ui/timing';
import { finishAutomaticRun } from '../automatic-scheduling';
import { inTurnAt, storeVersion } from '../files/pending-saves';
import { readStoredProject } from '../files/read-stored-project';
import { storeWork } from '../files/store-work';
import { tellOutcome } from '../long-work';

/** Stores a working copy of a stored project, and tells what it is for. */
export function createReflection(id: string): Promise<string> {
  const { backend } = configStore.getState();
  return tellOutcome('Creating a reflection…', async (onProgress) => {
    const source = await readStoredProject(backend, id, (share) => onProgress(share / 2));
    if (!source) throw new Error('Project not found.');
    const reflection = makeReflection(source.schedule, id);
    const file = withSchedule(source.project, reflection);
    const save = () => storeVersion(backend, { id: makeId('prj') }, file, (share) => onProgress((1 + share) / 2));
    await inTurnAt(backend, save);
    const use = `Open it, make your changes, then Merge Reflection brings them back to ${source.schedule.projectCode}.`;
    return `Created reflection ${reflection.projectCode}. ${use}`;
  });
}

/**
 * Brings what was changed in the open reflection back into its source, and tells what that was; empty when the user says
 * no. The source is written only as the version that the user was asked about.
 */
export async function mergeOpenReflection(): Promise<string> {
  finishAutomaticRun();
  const { schedule } = projectStore.getState();
  if (!schedule?.reflectionOf) throw new Error('Open a reflection first.');
  const { dbId, code: sourceCode } = schedule.reflectionOf;
  const { backend } = configStore.getState();
  return tellOutcome(`Merging into ${sourceCode}…`, async (onProgress) => {
    const source = await readStoredProject(backend, dbId, (share) => onProgress(share / 2));
    if (!source) throw new Error(`The source project ${sourceCode} is no longer in the database.`);
    const { schedule: merged, report } = await runInSteps(
      mergeReflectionInSteps(source.schedule, asOneProject(schedule)),
    );
    const code = merged.projectCode;
    const summary = summaryOf(report);
    const question = [
      `Merge the reflection into ${code}?`,
      `${summary}.`,
      "The source project is overwritten with the reflection's activities, logic, WBS and resources.",
    ];
    if (!(await askBeforeLoss(question.join('\n\n')))) return '';
    const file = withSchedule(source.project, merged);
    const save = () =>
      storeWork(backend, { id: dbId, version: source.version }, file, (share) => onProgress((1 + share) / 2));
    await inTurnAt(backend, save).catch((error) => {
      if (!(error instanceof VersionConflictError)) throw error;
      const reason = `${code} has been saved by someone else meanwhile, so nothing was merged.`;
      throw new VersionConflictError(`${reason} Merge again to compare with what is stored now.`, error.version);
    });
    return `Merged into ${code}: ${summary}.`;
  });
}

/** The stored project with another schedule. Its 4D parts stay. */
function withSchedule(project: ProjectFile, schedule: Schedule): ProjectFile {
  return makeProjectFile({ ...projectParts(project), schedule });
}

function summaryOf(diff: ReflectionDiff): string {
  const { added, deleted, changed, relationshipsAdded, relationshipsDeleted, relationshipsChanged } = diff;
  const activities = `${added.length} added, ${deleted.length} deleted, ${counted(changed.length, 'changed activity')}`;
  const links = `${counted(relationshipsAdded, 'relationship added', 'relationships added')}, ${relationshipsDeleted} deleted, ${relationshipsChanged} changed`;
  return `${activities}; ${links}; ${counted(diff.assignmentsChanged, 'assignment')} and ${counted(diff.wbsChanged, 'WBS element')} changed`;
}
