/*
 * Offers the ways to a project while none is open: the database, an import, a new one or a sample,
 * and training besides. Each choice hands its command to runCommand and does not wait for the
 * outcome, so the page keeps no state of its own.
 */
import { type Command, runCommand } from '../commands/command';
import { importSchedule } from '../commands/files/import-schedule';
import { newProject } from '../commands/files/new-project';
import { sampleCommand } from '../commands/files/samples';
import { openProjectList } from '../commands/files/stored-projects';
import { openTraining } from '../commands/training';
import { ToolButton } from '../ui/controls/tool-button';
import './empty-start-page.css';
import { useStartFocus } from './start-focus';

/** Fills the place of a window that needs a project, while none is open. */
export function EmptyStartPage() {
  // The ref goes to the outer div, whose tabIndex of -1 lets code focus it without making it a
  // stop for the Tab key.
  const page = useStartFocus();
  return (
    <div ref={page} className="empty-sample" tabIndex={-1}>
      <p>
        No project open. <CommandLink command={openProjectList}>Open one from the database</CommandLink>{' '}
        <CommandLink command={importSchedule}>import an XER / XML file</CommandLink>{' '}
        <CommandLink command={newProject}>start a new one</CommandLink> or try a sample project:
      </p>
      <ToolButton label="220 kV GIS substation (UAE)" primary onClick={() => void runCommand(sampleCommand('gis'))} />
      <CommandLink command={sampleCommand('rc')} end="">
        or a small RC building
      </CommandLink>
      <p className="empty-train">
        New to planning or to Vantrel?{' '}
        <CommandLink command={openTraining} end="">
          Start training mode
        </CommandLink>{' '}
        for guided, hands-on lessons.
      </p>
    </div>
  );
}

/** A link with the sign that follows it, which must not begin a line. */
function CommandLink({ command, children, end = ',' }: { command: Command; children: string; end?: string }) {
  // Button and sign share a span with no space between them. The comma suits links inside the
  // sentence; those without a sign pass an empty end.
  return (
    <span>
      <button type="button" className="link" onClick={() => void runCommand(command)}>
        {children}
      </button>
      {end}
    </span>
  );
}
