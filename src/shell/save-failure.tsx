import { CircleAlert, X } from 'lucide-react';
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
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
import { ToolButton } from '../ui/controls/tool-button';
import { watchSize } from '../ui/watch-size';
import './save-failure.css';

/** Keeps failed saves in view. The status line alone may be covered, cut short or soon given to other news. */
export function SaveFailures() {
  const failures = failedSavesStore.useValue((state) => state.failures);
  const openSession = projectStore.useValue((state) => state.session);
  const hasOnlyCopy = failures.some(({ session }) => session !== openSession);
  useEffect(() => (hasOnlyCopy ? askBeforeClosing() : undefined), [hasOnlyCopy]);
  if (failures.length === 0) return null;
  return (
    <Notices>
      {failures.map((failure) => (
        <Notice key={failure.session} failure={failure} openSession={openSession} />
      ))}
    </Notices>
  );
}

/** Tells dialogs how much room the notices take at the bottom of the window. */
function Notices({ children }: { children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { style } = document.documentElement;
    const stop = watchSize(list.current!, () => {
      const { top } = list.current!.getBoundingClientRect();
      style.setProperty('--notices-height', `${window.innerHeight - top}px`);
    });
    return () => {
      stop();
      style.removeProperty('--notices-height');
    };
  }, []);
  return (
    <div ref={list} className="save-failures">
      {children}
    </div>
  );
}

/** What could not be saved can be had as a file, also once another project is open. */
function Notice({ failure, openSession }: { failure: FailedSave; openSession: number }) {
  const { session, parts } = failure;
  const saveFile = () =>
    runCommand(
      session === openSession ? saveProjectFile : { ...saveProjectFile, run: () => saveAsFile(parts, session) },
    );
  return (
    <div className="save-failure" role="alert">
      <CircleAlert size={16} aria-hidden />
      <span>{failureStatus(failure) + failureAdvice(failure, openSession)}</span>
      <ToolButton label={saveProjectFile.label} onClick={saveFile} />
      <IconButton icon={X} title="Dismiss" onClick={() => forgetFailedSave(session)} />
    </div>
  );
}

/** The notice of a project that is no longer open holds the only copy of its work. */
function askBeforeClosing(): () => void {
  const ask = (event: Event) => event.preventDefault();
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
}
