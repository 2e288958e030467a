/*
 * Draws the two button rails beside the window from fixed tables of label, tooltip and command.
 * The left rail is the same everywhere, while the right one swaps its table depending on whether
 * the Activities window is in front. Both go through `Rail`, which lays out buttons and
 * separators, and `RailButton`, which takes its look from the state of the command and hands
 * clicks to `runCommand`.
 */
import { addNewActivity, deleteSelected, dissolveSelected } from '../../commands/activities/add-and-delete';
import { collapseAllWbs, expandAllWbs } from '../../commands/activities/bands';
import { fillDown } from '../../commands/activities/cells';
import { copyActivities, cutActivities, pasteActivities } from '../../commands/activities/clipboard';
import { linkSelected } from '../../commands/activities/relationships';
import { selectAllVisible } from '../../commands/activities/selection';
import { type Command, runCommand } from '../../commands/command';
import { importP6, saveProject } from '../../commands/files/stored-projects';
import { undo } from '../../commands/history';
import { openReports } from '../../commands/reports';
import { useCommandState } from '../../panes/use-command-state';
import { p6UiStore } from '../../state/p6-ui-store';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import {
  openCodeAssignment,
  openPredecessors,
  openRenumbering,
  openResourceAssignment,
  openSchedule,
  openSpelling,
  openSuccessors,
} from '../dialog-commands';
import { focusTable } from './find';
import { showWindow } from './windows';

/**
 * The label is also the React key of the button, so it must be unique within its rail.
 */
type RailItem = readonly [label: string, tooltip: string, command: Command];
type RailItems = readonly (RailItem | 'sep')[];

/**
 * Nearly all of these only change the window. Reports and P6 Import run commands of their own.
 */
const directory: RailItems = [
  ['Projects', 'Projects window', showWindow('projects')],
  ['Resources', 'Resources window: the resource dictionary', showWindow('resources')],
  ['Reports', 'Reports and dashboards', openReports],
  ['Tracking', 'Tracking: project-level table, Gantt and bar charts across a portfolio', showWindow('tracking')],
  'sep',
  ['WBS', 'WBS window: edit the work breakdown structure', showWindow('wbs')],
  ['Activities', 'Activities window', showWindow('activities')],
  ['Assignments', 'Assignments window: every resource assignment', showWindow('assignments')],
  ['WPs & Docs', 'Work products and documents', showWindow('documents')],
  ['Expenses', 'Project expenses', showWindow('expenses')],
  ['Thresholds', 'Thresholds to monitor', showWindow('thresholds')],
  ['Issues', 'Project issues', showWindow('issues')],
  ['Risks', 'Project risks', showWindow('risks')],
  'sep',
  ['P6 Import', 'Import a project from a P6 connection', importP6],
];

/**
 * These commands need no `onlyInActivities` wrapper, unlike in the menus, because `CommandsBar`
 * shows this table just while the Activities window is in front. Moving one to `otherCommands`
 * would lose that protection.
 */
const activityCommands: RailItems = [
  ['Add', 'Add an activity after the selected one (Ins)', addNewActivity],
  ['Delete', 'Delete the selected activities (Del)', deleteSelected],
  ['Cut', 'Cut (Ctrl+X)', cutActivities],
  ['Copy', 'Copy (Ctrl+C)', copyActivities],
  ['Paste', 'Paste (Ctrl+V)', pasteActivities],
  ['Dissolve', 'Delete and link predecessors to successors', dissolveSelected],
  ['Renumber', 'Renumber Activity IDs', openRenumbering],
  ['Link', 'Link the selected activities FS in table order', linkSelected('FS')],
  ['Undo', 'Undo (Ctrl+Z)', undo],
  ['Fill Down', 'Copy the top value of the focused column down the selection (Ctrl+E)', fillDown],
  ['Select All', 'Select all activities shown (Ctrl+A)', selectAllVisible],
  ['Spelling', 'Check spelling of activity names', openSpelling],
  'sep',
  ['Predecessors', 'Assign predecessors', openPredecessors],
  ['Successors', 'Assign successors', openSuccessors],
  ['Resources', 'Assign resources', openResourceAssignment],
  ['Codes', 'Assign activity codes', openCodeAssignment],
  'sep',
  ['Expand All', 'Expand all bands', expandAllWbs],
  ['Collapse All', 'Collapse all WBS bands', collapseAllWbs],
  ['Schedule', 'Schedule (F9)', openSchedule],
  ['Commit', 'Commit changes to the database (Ctrl+S)', saveProject],
];

/**
 * Stands in for `activityCommands` in every other window, so it leaves out what works on selected
 * activities and adds a way back to them.
 */
const otherCommands: RailItems = [
  ['Schedule', 'Schedule (F9)', openSchedule],
  ['Commit', 'Commit changes to the database (Ctrl+S)', saveProject],
  ['Undo', 'Undo (Ctrl+Z)', undo],
  'sep',
  // Nothing of this rail is shown as on.
  ['Activities', 'Back to the Activities window', withoutState(showWindow('activities'))],
];

/** The left rail: which window to look at. */
export function DirectoryBar() {
  return <Rail label="Directory" side="left" items={directory} />;
}

/** The right rail: what to do in the window. */
export function CommandsBar() {
  // Selecting the comparison instead of the window name gives the same value for all other
  // windows, so going from Projects to Resources keeps the same table.
  const isInActivities = p6UiStore.useValue(({ window }) => window === 'activities');
  return <Rail label="Commands" side="right" items={isInActivities ? activityCommands : otherCommands} />;
}

/**
 * Rest destructuring builds a new object without `checked`. The command passed in keeps its state
 * for whoever else uses it.
 */
function withoutState({ checked: _, ...command }: Command): Command {
  return command;
}

/**
 * One component serves both sides; only the class and the table differ. Separators are keyed by
 * their place, which works because the tables are constants and their order never changes while a
 * rail is shown.
 */
function Rail({ label, side, items }: { label: string; side: 'left' | 'right'; items: RailItems }) {
  // `useToolbarKeys` is a hook although it is called inside the markup. It must stay
  // unconditional, outside the `map` below.
  return (
    <nav className={side === 'left' ? 'p6-rail p6-rail-left' : 'p6-rail p6-rail-right'} aria-label={label}>
      <div {...useToolbarKeys<HTMLDivElement>('vertical', focusTable)}>
        {items.map((item, place) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: separators have nothing else to tell them apart
          item === 'sep' ? <div key={place} className="rail-sep" /> : <RailButton key={item[0]} item={item} />,
        )}
      </div>
    </nav>
  );
}

/**
 * `aria-disabled` is used instead of `disabled`, so the button can still take the focus and its
 * tooltip stays reachable. A click on a dimmed button therefore still arrives at `runCommand`.
 */
function RailButton({ item: [label, tooltip, command] }: { item: RailItem }) {
  // Where `isOn` is undefined, React leaves out `aria-pressed`, and the button is announced as a
  // plain button rather than as a toggle.
  const { isEnabled, isOn } = useCommandState(command);
  return (
    <button
      type="button"
      className={isOn ? 'on' : undefined}
      title={tooltip}
      aria-disabled={!isEnabled}
      aria-pressed={isOn}
      onClick={() => void runCommand(command)}
    >
      <command.icon size={20} strokeWidth={1.7} aria-hidden />
      <span>{label}</span>
    </button>
  );
}
