import { messageOf } from '../basics/errors';
import { isMultiProject } from '../core/portfolio/members';
import type { ProjectParts } from '../interchange/project-file';
import { VersionConflictError } from '../storage/backend';
import { createStore } from '../ui/create-store';
import { projectStore } from './project-store';

export interface FailedSave {
  session: number;
  /** What was to be saved. Once another project is open, it is nowhere else. */
  parts: ProjectParts;
  error: unknown;
  /** It was shown in an alert or a dialog, and needs no notice as long as its project is open. */
  isSeen: boolean;
}

/** The last save of each project, where that has failed. */
export const failedSavesStore = createStore(() => ({ failures: [] as readonly FailedSave[] }));

export function keepFailedSave(failure: FailedSave): void {
  failedSavesStore.setState({ failures: [...othersThan(failure.session), failure] });
}

export function forgetFailedSave(session: number): void {
  failedSavesStore.setState({ failures: othersThan(session) });
}

/** Takes the open project's notice away, for whoever shows the failure in another way; false when there was none. */
export function takeOverFailedSave(session: number): boolean {
  const failure = failedSavesStore.getState().failures.find((one) => one.session === session);
  if (!failure || failure.isSeen || session !== projectStore.getState().session) return false;
  keepFailedSave({ ...failure, isSeen: true });
  return true;
}

/** The failure as the status line has it. */
export function failureStatus({ error }: FailedSave): string {
  return `${error instanceof VersionConflictError ? 'Not saved' : 'Save failed'}: ${messageOf(error)}`;
}

/** What follows the failure's own sentence, while the project of a session is open; it may be nothing. */
export function failureAdvice({ session, parts: { schedule }, error }: FailedSave, openSession: number): string {
  const areSeveral = schedule !== null && isMultiProject(schedule);
  if (session !== openSession) {
    const code = schedule?.projectCode || 'a project';
    return areSeveral
      ? ` These were ${code}, which are no longer open.`
      : ` This was ${code}, which is no longer open.`;
  }
  if (!(error instanceof VersionConflictError)) return '';
  return areSeveral
    ? ' Use "Save as new" to keep your version of all as one new project, or reopen the projects.'
    : ' Use "Save as new" to keep your version, or reopen the project.';
}

function othersThan(session: number): FailedSave[] {
  return failedSavesStore.getState().failures.filter((failure) => failure.session !== session);
}
