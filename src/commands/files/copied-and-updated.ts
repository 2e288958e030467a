import { rememberedLast } from '../../basics/remembered';
import { type Settings, withSettings } from '../../basics/unchanged';
import { withPlanOfFile } from '../../core/edits/earlier-plan';
import { type CopyStates, updatedSides, withIdsOfAdded } from '../../core/merged-projects/shared-ids';
import type { Schedule } from '../../core/schedule/schedule';
import { fileTablesOf, xerSourceOf } from '../../core/schedule/xer-source';
import type { ProjectUpdate } from '../../interchange/update/carry-over';
import { issuesInP6InSteps } from '../../interchange/update/known-in-p6';
import { dataDateOf } from '../../interchange/update/late-data-date';
import { readXerScheduleInSteps } from '../../interchange/xer/read-schedule';
import { runInSteps } from '../../ui/timing';
import { packSource, unpackSource } from './kept-source';

/**
 * What a project was like when a copy of it was made. If both have been updated since, it is updated with the file of the one
 * that came first: then that differs from it only by what people have changed there.
 */
export async function copiedAndUpdated(states: CopyStates): Promise<Schedule> {
  const { copy, copied } = states;
  const { earlier } = updatedSides(states);
  if (!earlier) return copied;
  const asUpdated = earlier === copy && (await unpackSource(copy, 'asUpdated'));
  if (asUpdated) return { ...withIdsOfAdded(asUpdated, copy), updatedAt: earlier.updatedAt! };
  const tables = xerSourceOf(earlier);
  if (!tables) return copied;
  const file = await runInSteps(readXerScheduleInSteps(tables, { projectId: earlier.projectId }));
  // It is not marked as that side is, which may also have been updated from Microsoft Project since, and has more then.
  return updatedWith(copied, file, earlier.keptDataDate && dataDateOf(copied));
}

/** What tells a later merge of an update. */
export type UpdateMarks = Pick<Schedule, 'updatedAt' | 'reflectionOf'>;

/**
 * Marks a project as updated now. A file of Microsoft Project leaves no tables that would tell later what has been changed since,
 * so a reflection also keeps its source as the file would have updated that.
 */
export async function marksOfUpdate(project: Schedule, file: Schedule): Promise<UpdateMarks> {
  const updatedAt = new Date().toISOString();
  if (!project.reflectionOf) return { updatedAt };
  const { asUpdated: _earlier, ...reflectionOf } = project.reflectionOf;
  const source = xerSourceOf(file)
    ? null
    : ((await unpackSource(project, 'asUpdated')) ?? (await unpackSource(project, 'asCopied')));
  // The tables tell whether it is a plan of P6.
  const asUpdated = source && (await packSource(await updatedWith({ ...source, ...fileTablesOf(project) }, file)));
  return { updatedAt, reflectionOf: { ...reflectionOf, ...(asUpdated && { asUpdated }) } };
}

/** A state with a newer file, but for what the update of its project has left alone. */
async function updatedWith(source: Schedule, file: Schedule, kept: Settings<Schedule> = {}): Promise<Schedule> {
  const updateTo = await updateFrom(source, file, []);
  return withPlanOfFile(withSettings(updateTo(source).schedule, kept));
}

/**
 * Tells what a file makes of a project, or of what that has become meanwhile. All that this takes is loaded when it is first
 * needed. Asking what is lost works it out, and mostly nothing has changed by the time that it is made so.
 */
export async function updateFrom(
  project: Schedule,
  file: Schedule,
  knownInP6?: Schedule[],
  onProgress?: (share: number) => void,
): Promise<(project: Schedule) => ProjectUpdate> {
  const { issueForInSteps } = await import('../../interchange/update/back-from-msp');
  const { updateOf } = await import('../../interchange/update/carry-over');
  // A file is either from P6, which may know several states, or it is held against this one.
  const issueFor = await runInSteps(issueForInSteps(project, file), onProgress);
  const older = knownInP6 ?? (await runInSteps(issuesInP6InSteps(project, file), onProgress));
  return rememberedLast((now: Schedule) => updateOf(now, issueFor(now), older));
}
