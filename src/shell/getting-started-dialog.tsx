/*
 * Shows the help as one article in a dialog, with buttons that close it or open the demo. The
 * article is put together from sections without props: they ask hooks for the terms and the layout
 * in use, so that the text speaks of what the reader has on the screen. Where a sentence names a
 * tab of the 4D layout, an addition says so to readers of the other layouts, and two tables keyed
 * by layout supply the names of places and commands. What closing and the demo do is up to the
 * caller.
 */
import type { ReactNode } from 'react';
import { Logo } from '../panes/brand';
import { useShownLayout } from '../state/config-store';
import { useWords } from '../state/terms';
import { ToolButton } from '../ui/controls/tool-button';
import { Dialog } from '../ui/dialogs/dialog';
import './getting-started-dialog.css';

/** The help: how to begin, what helps every day, and the keys. */
export function GettingStartedDialog({ onClose, onDemo }: { onClose: () => void; onDemo: () => void }) {
  // The demo button calls `onDemo` and nothing else, so whoever passes it has to close the help as
  // well. The Close button and the dialog's own way of closing share `onClose`.
  return (
    <Dialog title="Getting started" width={780} className="help" onClose={onClose}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll only what has the focus */}
      <article tabIndex={0} data-dialog-body data-autofocus>
        <Logo name="vantrel-lockup" alt="Vantrel 4D by Nemarin Labs" width={200} height={48} />
        <FourSteps />
        <DailyWork />
        <Keyboard />
        <p className="credit brand-credit">
          <Logo name="nemarin-labs" alt="Nemarin Labs" width={124} height={24} />
          <span>
            Vantrel 4D by <b>Nemarin Labs</b>, developed by <b>Orrin Falkmere</b>, Senior Planning Engineer.
          </span>
        </p>
      </article>
      <footer className="dialog-buttons">
        <ToolButton label="Try the demo" onClick={onDemo} />
        <button type="button" className="tb primary" data-default onClick={onClose}>
          Close
        </button>
      </footer>
    </Dialog>
  );
}

/** Ends what is said of the 4D layout where another one is shown. */
const useOf4d = () => (useShownLayout() === '4d' ? '' : ' of the 4D layout');

/**
 * The steps stand in the order in which they depend on each other: a link joins an activity of the
 * schedule to elements of the model, so both imports come before it, and playing shows something
 * only once there are links.
 */
function FourSteps() {
  // The noun comes with its article as `anActivity`, because “a” or “an” depends on the term in
  // use. The plural of `activityId` is made in the text by adding an s, so a term for it has to
  // allow that.
  const { activities, anActivity, activityId } = useWords();
  // The addition brings its own leading space and is therefore written right behind the word
  // before it. In the 4D layout it is empty and the text reads “in the Rules tab, which looks”; in
  // the others it reads “in the Rules tab of the 4D layout, which looks”.
  const of4d = useOf4d();
  return (
    <section>
      <h2>Getting started</h2>
      <p className="muted">Four steps lead from a P6 export and an IFC model to a 4D sequence.</p>
      <ol>
        <li>
          <b>Import schedule.</b> Export the project from Primavera P6 as XER, or from Microsoft Project as XML. Vantrel
          reads the WBS, {activities}, logic, codes, actuals, and planned dates or baselines.
        </li>
        <li>
          <b>Import the model.</b> Export it from your BIM authoring tool as IFC2x3 or IFC4. glTF / GLB, OBJ, STL and
          FBX load too, with their names and custom properties.
        </li>
        <li>
          <b>Link.</b> The fastest way is “Find matching properties” in the Rules tab{of4d}, which looks for a model
          parameter that already holds {activityId}s or codes. Otherwise select elements in 3D (or by property in the
          Selection tab), pick {anActivity} in the Gantt, choose a profile and press Link.
        </li>
        <li>
          <b>Play and check.</b> Press Play. The Check tab lists {activities} with nothing linked, elements that are
          never shown, and broken links.
        </li>
      </ol>
    </section>
  );
}

/** Where each layout shows all of an activity. */
const detailsPlace = { p6: 'Activity Details', msp: 'Task Information', '4d': 'the Task tab' };

/**
 * The menu path that saves the project as a file in each layout. These are plain texts without a
 * tie to the commands, so an entry renamed in a menu has to be renamed here too. Each layout that
 * can be shown needs a key, since a missing one would leave a gap in the sentence.
 */
const fileCommand = {
  p6: 'File › Save Project File',
  msp: 'File › Save As › Vantrel project file',
  '4d': 'File › Save project file',
};

/**
 * Tells of planning, weekly updates and autosaving in the words of the shown layout. With 'msp',
 * for example, the details are said to be in Task Information and the file is made by File › Save
 * As; with '4d' the same sentences name the Task tab and File › Save project file.
 */
function DailyWork() {
  const words = useWords();
  const layout = useShownLayout();
  const of4d = useOf4d();
  // JSX drops a space at the end of a line together with the line break. Each `{' '}` keeps one
  // there; without it, the activity and the word before or after it would run together.
  return (
    <>
      <section>
        <h3>Planning in Vantrel</h3>
        <p>
          Change durations, logic, constraints, progress and resources of the selected {words.activity} in{' '}
          {detailsPlace[layout]}. <kbd>F9</kbd> reschedules: critical path, late dates and {words.float}. An export as
          XER takes the result back to Primavera, and one as CSV takes it to Excel.
        </p>
        <p>
          The tab Cost &amp; EVM{of4d} shows earned value and S-curves, Resources the weekly histogram, and Quantities
          what is installed by the playback date, from the model’s quantities. The Tools tab groups elements, splits
          slabs and walls into pours, and moves cranes or plant along a path.
        </p>
      </section>
      <section>
        <h3>Weekly updates</h3>
        <p>
          Import the new XER over the open project and confirm the update. Links follow their {words.activities} by{' '}
          {words.activityId}, and the Check tab{of4d} shows what moved: the finish, status changes, and new{' '}
          {words.activities} that still need links.
        </p>
      </section>
      <section>
        <h3>Your work is autosaved</h3>
        <p>
          The schedule with its links, rules and profiles is saved in this browser a few seconds after every change, and
          is offered again at the next start until you restore or discard it. {words.save} (Ctrl+S) stores the project
          for good, and {fileCommand[layout]} makes a file to keep or to share.
        </p>
      </section>
    </>
  );
}

/**
 * The keys are written out here and not taken from the commands, so a key that changes there has
 * to be changed in this table by hand. A meaning that contains a term is a template string because
 * it is passed as a prop, while the keys are passed as children.
 */
function Keyboard() {
  const { activity, anActivity } = useWords();
  return (
    <section>
      <h3>Keyboard</h3>
      <table>
        <tbody>
          <Shortcut meaning="P6, Project, 4D, Reports">
            <kbd>Ctrl</kbd> + <kbd>Alt</kbd> + <kbd>1</kbd> / <kbd>2</kbd> / <kbd>3</kbd> / <kbd>4</kbd>
          </Shortcut>
          <Shortcut meaning="Next / previous part of the window">
            <kbd>F6</kbd> / <kbd>Shift</kbd> + <kbd>F6</kbd>
          </Shortcut>
          <Shortcut meaning={`Add ${anActivity}`}>
            <kbd>Ins</kbd>
          </Shortcut>
          <Shortcut meaning={`Edit the selected ${activity} of the Gantt chart`}>
            <kbd>Enter</kbd>
          </Shortcut>
          <Shortcut meaning="Play / pause">
            <kbd>Space</kbd>
          </Shortcut>
          <Shortcut meaning="Step one day">
            <kbd>←</kbd> <kbd>→</kbd>
          </Shortcut>
          <Shortcut meaning="Step one week">
            <kbd>Shift</kbd> + <kbd>←</kbd> <kbd>→</kbd>
          </Shortcut>
          <Shortcut meaning="Start / finish of schedule">
            <kbd>Home</kbd> / <kbd>End</kbd>
          </Shortcut>
          <Shortcut meaning="Select / add to selection">
            Click / <kbd>Shift</kbd>-click in 3D
          </Shortcut>
          <Shortcut meaning="Turn the 3D view">
            Drag, or <kbd>W</kbd> <kbd>A</kbd> <kbd>S</kbd> <kbd>D</kbd> in 3D
          </Shortcut>
          <Shortcut meaning="Move the 3D view">
            Right-drag, or <kbd>Shift</kbd> + <kbd>W</kbd> <kbd>A</kbd> <kbd>S</kbd> <kbd>D</kbd>
          </Shortcut>
          <Shortcut meaning="Zoom in / out">
            Wheel, or <kbd>+</kbd> / <kbd>-</kbd> in 3D
          </Shortcut>
          <Shortcut meaning="Select its linked elements">
            <kbd>Alt</kbd>-click {activity}
          </Shortcut>
          <Shortcut meaning={`Link the selected elements to the selected ${activity}`}>
            <kbd>Ctrl</kbd> + <kbd>Shift</kbd> + <kbd>A</kbd>
          </Shortcut>
          <Shortcut meaning="Jump timeline to its start">Double-click {activity}</Shortcut>
          <Shortcut meaning="Close / open a band of the table">
            <kbd>-</kbd> / <kbd>+</kbd>
          </Shortcut>
          <Shortcut meaning="Indent / outdent tasks of the task sheet">
            <kbd>Alt</kbd> + <kbd>Shift</kbd> + <kbd>→</kbd> / <kbd>←</kbd>
          </Shortcut>
          <Shortcut meaning="Link / unlink tasks of the task sheet">
            <kbd>Ctrl</kbd> + <kbd>F2</kbd> / <kbd>Ctrl</kbd> + <kbd>Shift</kbd> + <kbd>F2</kbd>
          </Shortcut>
          <Shortcut meaning="Task Information">
            <kbd>Shift</kbd> + <kbd>F2</kbd>
          </Shortcut>
          <Shortcut meaning="Schedule (CPM)">
            <kbd>F9</kbd>
          </Shortcut>
          <Shortcut meaning="Cancel path drawing / close help">
            <kbd>Esc</kbd>
          </Shortcut>
          <Shortcut meaning="This help">
            <kbd>?</kbd>
          </Shortcut>
        </tbody>
      </table>
    </section>
  );
}

/**
 * The keys are the header of the row and stand first, although `meaning` comes first where a row
 * is written. They are children because they mix `kbd` elements with plain text, as in “Click /
 * Shift-click in 3D”.
 */
function Shortcut({ meaning, children }: { meaning: string; children: ReactNode }) {
  return (
    <tr>
      <th scope="row">{children}</th>
      <td>{meaning}</td>
    </tr>
  );
}
