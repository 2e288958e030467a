import type { ReactNode } from 'react';
import { hasProject } from '../commands/command';
import { saveProjectFile } from '../commands/files/project-file';
import { isDisplayWindow } from '../platform/address';
import { projectStore } from '../state/project-store';
import { ToolButton } from '../ui/controls/tool-button';
import { Dialog } from '../ui/dialogs/dialog';
import { ErrorBoundary } from '../ui/error-boundary';
import { CommandButton } from './command-button';

interface WaysOn {
  /** Leaves the part, if it covers the layout. */
  onClose?: () => void;
  /** What else can be done, where the part holds all other buttons. */
  actions?: ReactNode;
}

/** A part of the window that takes nothing else with it when it cannot be drawn: a box then offers the ways on. */
export function GuardedPart({ children, ...waysOn }: WaysOn & { children: ReactNode }) {
  return (
    <ErrorBoundary failure={(error, tryAgain) => <Failure error={error} onRetry={tryAgain} {...waysOn} />}>
      {children}
    </ErrorBoundary>
  );
}

const heading = 'This part of the window could not be drawn.';

function Failure({ error, onRetry, onClose, actions }: WaysOn & { error: Error; onRetry: () => void }) {
  // The main window has all of the project, and keeps it when a display window is reloaded.
  const hasWork = projectStore.useValue(hasProject) && !isDisplayWindow();
  const box = (
    <section className="failed-pane" role="alert">
      <h3>{heading}</h3>
      <p className="muted">
        {hasWork
          ? `Your project is still open: save it as a file before you reload the page. (${error.message})`
          : error.message}
      </p>
      <div className="inline">
        <ToolButton label="Try again" onClick={onRetry} />
        {hasWork && (
          <CommandButton command={saveProjectFile} look="framed" title="Keep the open project as a file">
            {saveProjectFile.label}
          </CommandButton>
        )}
        <ToolButton label="Reload" title="Load the page anew" onClick={() => location.reload()} />
        {onClose && <ToolButton label="Close" onClick={onClose} />}
        {actions}
      </div>
    </section>
  );
  if (!onClose) return box;
  return (
    <Dialog title={heading} width={600} onClose={onClose}>
      {box}
    </Dialog>
  );
}
