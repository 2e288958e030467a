/*
 * Draws the row of tools for the project table and turns each use into a call on the commands or
 * callback it is handed. It keeps no state of its own: the selection, the target EPS path and the
 * busy and read-only flags come in as props, and three flags derived from them decide which tools
 * get a handler. A tool that may not be used is passed undefined instead of a function. The
 * commands' promises are not awaited here, so their outcome has to be shown elsewhere.
 */
import { FilePlus, FolderOpen, FolderPlus, GitFork, GitMerge, Trash2 } from 'lucide-react';
import { type EpsPath, epsIds } from '../../core/company/eps-path';
import type { ProjectTreeRow } from '../../core/company/project-tree';
import { Chooser } from '../../ui/controls/chooser';
import { Captioned } from '../../ui/controls/fields';
import type { ListEntry } from '../../ui/controls/list-box';
import { ToolButton } from '../../ui/controls/tool-button';
import { PortfolioSelect } from '../stored-projects/portfolio-select';
import type { ProjectCommands } from './project-commands';

interface ProjectToolsProps {
  commands: ProjectCommands;
  /** The stored ids of the selected projects. */
  selected: readonly string[];
  /** Where new nodes and projects go. */
  epsPath: EpsPath;
  /**
   * The tree before collapsing, so that moves and deletions can also find rows that are folded
   * away.
   */
  tree: readonly ProjectTreeRow[];
  isReflectionOpen: boolean;
  busy: boolean;
  isReadOnly: boolean;
  portfolioId: string;
  onPortfolio: (id: string) => void;
}

/** What can be done with the selected projects. */
export function ProjectTools(props: ProjectToolsProps) {
  const { commands, selected, epsPath, tree, isReflectionOpen, busy, isReadOnly, portfolioId, onPortfolio } = props;
  // Open depends on this flag and not on isReadOnly, so a user who may only read can still open
  // projects.
  const hasSelection = selected.length > 0 && !busy;
  const mayChange = !busy && !isReadOnly;
  // With two projects selected, nothing running and a read-only place, hasSelection is true and
  // this is false: Open works while Move to and Delete do not.
  const mayChangeSelected = hasSelection && !isReadOnly;
  const remove = () => {
    // The selection holds stored ids, while the command also takes the codes that the rows show.
    // The second list keeps the order of the first, so each code stands at the index of its id.
    // The lookup relies on each selected id having a row in this tree.
    const codes = new Map(tree.map(({ projectId, id }) => [projectId, id]));
    void commands.remove(
      selected,
      selected.map((id) => codes.get(id)!),
    );
  };
  // In Move to, 'top' is an entry of its own and no row of the tree: the lookup by rowId finds
  // nothing, and the empty path that results means the top level. A reflection is made of exactly
  // one project, hence the check of the length.
  return (
    <>
      <ToolButton
        icon={FolderOpen}
        label={selected.length > 1 ? `Open ${selected.length} projects together` : 'Open'}
        primary
        onClick={hasSelection ? () => void commands.open(selected) : undefined}
      />
      <ToolButton
        icon={FilePlus}
        label="Import XER…"
        title="Import an XER or MS Project XML straight into the database"
        onClick={mayChange ? () => void commands.importInto(epsPath) : undefined}
      />
      <ToolButton
        icon={FolderPlus}
        label="Add EPS…"
        title="Add an EPS node (under the selected EPS)"
        onClick={isReadOnly ? undefined : () => void commands.addEps(epsPath, tree)}
      />
      <Captioned label="Move to" className="inline">
        <Chooser
          label="Move to"
          title="Move the selected projects to an EPS node"
          value=""
          text="EPS…"
          disabled={!mayChangeSelected}
          entries={() => [{ id: 'top', label: '(top level)' }, ...moveChoices(tree)]}
          onChange={(id) => void commands.move(selected, tree.find(({ rowId }) => rowId === id)?.path ?? [])}
        />
      </Captioned>
      <ToolButton
        icon={GitFork}
        label="Create Reflection"
        title="Copy the project to try changes without touching it"
        onClick={mayChangeSelected && selected.length === 1 ? () => void commands.reflect(selected[0]) : undefined}
      />
      <ToolButton
        icon={GitMerge}
        label="Merge Reflection"
        title="Bring the open reflection's changes back into its source project"
        onClick={isReflectionOpen && mayChange ? () => void commands.mergeReflection() : undefined}
      />
      <ToolButton icon={Trash2} label="Delete" onClick={mayChangeSelected ? remove : undefined} />
      {/* The message beside it may be long, and must not push the rows away from under the pointer. */}
      <div className="projects-line-end" />
      <PortfolioSelect all="All Projects" value={portfolioId} onChange={onPortfolio} />
    </>
  );
}

/** The nodes of the tree, indented as they stand there. A search shows them without what they lie under. */
function moveChoices(tree: readonly ProjectTreeRow[]): ListEntry[] {
  const nodes = tree.filter(({ kind }) => kind === 'eps');
  // Each level adds two non-breaking spaces, since ordinary leading spaces would collapse in HTML:
  // a node at depth 2 is set in by four. The hint joins the ids above the node, so one at A, B, C
  // gets "A / B", which still tells its place when a search hides its parents.
  return nodes.map(({ rowId, depth, id, name, path }) => ({
    id: rowId,
    label: '\u00a0\u00a0'.repeat(depth) + (name === id ? id : `${id} – ${name}`),
    hint: epsIds(path.slice(0, -1)).join(' / '),
  }));
}
