/*
 * Offers the commands that lead to a project: importing a schedule, opening a stored project or a
 * file, and starting from nothing. It holds no state and leaves the work to the commands. Two
 * buttons take their text from the command, the others have their own.
 */
import { importSchedule } from '../commands/files/import-schedule';
import { newProject } from '../commands/files/new-project';
import { openProjectFile } from '../commands/files/project-file';
import { openProjectList } from '../commands/files/stored-projects';
import { CommandButton } from '../panes/command-button';
import { useStartFocus } from '../panes/start-focus';

/** The ways to a project of one's own, while none is open. The 3D view beside it offers the samples. */
export function StartPage() {
  // The ref goes to the section, whose tabIndex of -1 lets code focus it without making it a stop
  // of the Tab key.
  const page = useStartFocus();
  return (
    <section ref={page} className="start" tabIndex={-1}>
      <h1>No schedule loaded.</h1>
      <CommandButton
        command={importSchedule}
        title="Import a schedule from Primavera P6 or Microsoft Project"
        look="primary"
      >
        {importSchedule.label}
      </CommandButton>
      <CommandButton command={openProjectList} title="Open a project that was saved before (Ctrl+O)">
        {openProjectList.label}
      </CommandButton>
      <CommandButton command={newProject} title="Plan a project from nothing">
        New project
      </CommandButton>
      <CommandButton command={openProjectFile} title="Open a project that was saved as a file">
        Open project file…
      </CommandButton>
    </section>
  );
}
