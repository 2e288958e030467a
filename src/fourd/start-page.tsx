import { importSchedule } from '../commands/files/import-schedule';
import { openProjectFile } from '../commands/files/project-file';
import { sampleCommand } from '../commands/files/samples';
import { sampleOrder, sampleRegistry } from '../interchange/samples/registry';
import { CommandButton } from '../panes/command-button';

/** The ways to a project, while none is open. */
export function StartPage() {
  return (
    <section className="start">
      <h1>No schedule loaded.</h1>
      <div>
        <CommandButton
          command={importSchedule}
          title="Import a schedule from Primavera P6 or Microsoft Project"
          look="primary"
        >
          {importSchedule.label}
        </CommandButton>
        <CommandButton command={openProjectFile} title="Open a project that was saved as a file">
          Open project file…
        </CommandButton>
      </div>
      <h2>Or try a sample project</h2>
      <div className="samples">
        {sampleOrder.map((key) => (
          <CommandButton key={key} command={sampleCommand(key)} title="Open this fictional project">
            {sampleRegistry[key].label}
          </CommandButton>
        ))}
      </div>
    </section>
  );
}
