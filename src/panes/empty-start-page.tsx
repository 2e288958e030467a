import { runCommand } from '../commands/command';
import { sampleCommand } from '../commands/samples';
import './empty-start-page.css';

/** Fills the place of a window that needs a project, while none is open. */
export function EmptyStartPage() {
  return (
    <div className="empty-sample">
      <p>No project open. Open a project file, import an XER / XML file, or try a sample project:</p>
      <button type="button" className="tb primary" onClick={() => void runCommand(sampleCommand('gis'))}>
        220 kV GIS substation (UAE)
      </button>
      <button type="button" className="link" onClick={() => void runCommand(sampleCommand('rc'))}>
        or a small RC building
      </button>
    </div>
  );
}
