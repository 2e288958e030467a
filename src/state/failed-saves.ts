import { messageOf } from '../basics/errors';
import { isMultiProject } from '../core/merged-projects/members';
import type { ProjectParts } from '../interchange/project-file';
import { VersionConflictError } from '../storage/backend';
import { createStore } from '../ui/create-store';

export interface FailedSave {
  session: number;
  /** What was to be saved. Once another project is open, it is nowhere else. */
  parts: ProjectParts;
  error: unknown;
}

/** The last save of each project, where that has failed. It stays until the work is stored, or the user dismisses it. */
export const failedSavesStore = createStore(() => ({ failures: [] as readonly FailedSave[] }));

export function keepFailedSave(failure: FailedSave): void {
  failedSavesStore.setState({ failures: [...othersThan(failure.session), failure] });
}

export function forgetFailedSave(session: number): void {
  failedSavesStore.setState({ failures: othersThan(session) });
}

/** The failure as the status line has it. */
export function failureStatus({ error }: FailedSave): string {
  return `${error instanceof VersionConflictError ? 'Not saved' : 'Save failed'}: ${messageOf(error)}`;
}

/** What follows the failure's own sentence, while the project of a session is open; it may be nothing. */
export function failureAdvice({ session, parts: { schedule }, error }: FailedSave, openSession: number): string {
  // The same project may be open again, as somebody else has stored it.
  if (session !== openSession) return ` These changes to ${schedule?.projectCode || 'a project'} are no longer open.`;
  if (!(error instanceof VersionConflictError)) return '';
  return schedule && isMultiProject(schedule)
    ? ' Use "Save as new" to keep your version of all as one new project, or reopen the projects.'
    : ' Use "Save as new" to keep your version, or reopen the project.';
}

function othersThan(session: number): FailedSave[] {
  return failedSavesStore.getState().failures.filter((failure) => failure.session !== session);
}
