import { CircleAlert, X } from 'lucide-react';
import { runCommand } from '../commands/command';
import { saveAsFile, saveProjectFile } from '../commands/files/project-file';
import {
  type FailedSave,
  failedSavesStore,
  failureAdvice,
  failureStatus,
  forgetFailedSave,
} from '../state/failed-saves';
import { projectStore } from '../state/project-store';
import { IconButton } from '../ui/controls/icon-button';
import './save-failure.css';

/** Keeps failed saves in view. The status line alone may be covered, cut short or soon given to other news. */
export function SaveFailures() {
  const failures = failedSavesStore.useValue((state) => state.failures);
  const openSession = projectStore.useValue((state) => state.session);
  const shown = failures.filter(({ isSeen, session }) => !isSeen || session !== openSession);
  if (shown.length === 0) return null;
  return (
    <div className="save-failures">
      {shown.map((failure) => (
        <Notice key={failure.session} failure={failure} openSession={openSession} />
      ))}
    </div>
  );
}

/** The work of a project that is no longer open can still be had, as a file. */
function Notice({ failure, openSession }: { failure: FailedSave; openSession: number }) {
  const { session, parts } = failure;
  const saveFile = () => runCommand({ ...saveProjectFile, run: () => saveAsFile(parts, session) });
  return (
    <div className="save-failure" role="alert">
      <CircleAlert size={16} aria-hidden />
      <span>{failureStatus(failure) + failureAdvice(failure, openSession)}</span>
      {session !== openSession && (
        <button type="button" className="tb framed" onClick={saveFile}>
          {saveProjectFile.label}
        </button>
      )}
      <IconButton icon={X} title="Dismiss" onClick={() => forgetFailedSave(session)} />
    </div>
  );
}
