/*
 * Shows the stored projects as an EPS tree and lets the user select, open and change them. The
 * listed rows, the EPS list and the chosen portfolio make the full tree; collapsing then cuts it
 * down to the rows on the screen, while selection and commands go on working with the full one.
 * Commands run through one shared action, whose busy flag holds back further work and whose
 * message stands beside the tools. They are also handed the reload of the list. The project open
 * in the application is matched to rows by its stored id for the backend in use.
 */
import { useMemo, useState } from 'react';
import { toggled } from '../../basics/lists';
import type { EpsPath } from '../../core/company/eps-path';
import { openRows, type ProjectTreeRow, projectTree } from '../../core/company/project-tree';
import { isMultiProject } from '../../core/merged-projects/members';
import { WindowPane } from '../../panes/window-pane';
import { useEpsList, usePortfolios } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { storedCopy, useStoredCopy } from '../../state/stored-copy';
import { mayOnlyRead } from '../../storage/administration';
import type { StorageBackend } from '../../storage/backend';
import { noneYet } from '../../ui/controls/empty-list';
import { ActionMessage, type ActionState, useActionInTurn } from '../../ui/use-action';
import { apartCells, epsCells, projectCells, unsavedCells } from './project-cells';
import { projectCommands } from './project-commands';
import type { ProjectListRow } from './project-extras';
import { afterRowPress, nothingSelected, selectedProjects } from './project-selection';
import { ProjectTable } from './project-table';
import { ProjectTools } from './project-tools';
import './projects.css';
import { useProjectList } from './use-project-list';

/** All projects of the place in use, in the enterprise structure. */
export function ProjectsWindow() {
  const backend = configStore.useValue((state) => state.backend);
  // What is selected in one place must not be changed in another.
  return <StoredProjects key={backend.place} backend={backend} />;
}

function StoredProjects({ backend }: { backend: StorageBackend }) {
  const { rows, isReading, listing, reload } = useProjectList();
  const epsList = useEpsList();
  const action = useActionInTurn();
  // The commands share this one action, so its busy state and message cover the toolbar, the table
  // and the row for the unsaved project alike.
  const commands = projectCommands(action, backend.place, reload);
  const schedule = projectStore.useValue((state) => state.schedule);
  const openIds = useOpenIds(backend);
  const isReadOnly = mayOnlyRead(backend);

  const [portfolioId, setPortfolioId] = useState('');
  // Looked up afresh on each render: if the chosen portfolio is no longer there, this is undefined
  // and the tree shows the projects unfiltered.
  const portfolio = usePortfolios().find(({ id }) => id === portfolioId);
  const tree = useTree(rows, epsList, portfolio?.projectIds);
  // Holds the row ids that are folded, so nodes that have just appeared start unfolded.
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  const shown = useMemo(() => openRows(tree, collapsed), [tree, collapsed]);
  const [selection, setSelection] = useState(nothingSelected);
  // Works from the full tree and not from the rows shown, so folding a node does not by itself
  // change what is selected.
  const selected = useMemo(() => selectedProjects(tree, selection), [tree, selection]);
  // The first selected EPS row in tree order is where new nodes and projects go. Without one the
  // path is empty, which stands for the top level.
  const node = tree.find(({ kind, rowId }) => kind === 'eps' && selection.ids.has(rowId));
  // Empty until the list has been read. The lookups by rowId in cellsOf rely on a project's row
  // carrying the stored id of the project.
  const projects = useMemo(() => new Map(rows?.map((row) => [row.id, row])), [rows]);

  const toggle = ({ rowId }: ProjectTreeRow) => setCollapsed((before) => toggled(before, rowId));
  // Double-click and Enter come here without passing the toolbar's own checks, so an empty list
  // and a running action are held back at this point. Double-clicking a row opens the projects it
  // lists, which may be several.
  const open = (ids: readonly string[]) => {
    if (ids.length > 0 && !action.busy) void commands.open(ids);
  };
  // The order of the cases matters: rows set apart are answered first, then those with a project
  // behind them, and what is left is drawn as an EPS node.
  const cellsOf = (row: ProjectTreeRow, isStop: boolean) => {
    if (row.kind === 'apart') return apartCells(isReading);
    const project = projects.get(row.rowId);
    if (!project) return epsCells(row, { isCollapsed: collapsed.has(row.rowId), onToggle: () => toggle(row) });
    return projectCells(project, {
      depth: row.depth,
      sourceCode: projects.get(project.extras?.reflectionOf ?? '')?.code,
      isOpen: openIds.has(project.id),
      isStop,
      onPriority: isReadOnly ? undefined : (priority) => commands.setPriority(project.id, priority),
    });
  };
  // A colleague may have deleted the project that is open here.
  const isListed = openIds.size > 0 && (!rows || [...openIds].some((id) => projects.has(id)));
  // The open project gets a row of its own when no row in the list stands for it. While the list
  // is still undefined, a project with a stored id counts as listed, so this row does not flash up
  // during loading. A project without a stored id counts as unsaved at once. Several projects open
  // as one never get this row.
  const isUnsaved = schedule !== null && !isListed && !isMultiProject(schedule);
  const none = portfolio
    ? 'This portfolio has no projects in the database. Choose some in Enterprise › Project Portfolios….'
    : noneYet('projects in the database', 'Use Import XER… to add one.');
  // The text for an empty table goes by rank: nothing after a failure, whose message already
  // stands beside the tools, or when the unsaved project fills the table; then the hint once the
  // list has been read; and "Loading…" before that.
  return (
    <WindowPane
      tools={
        <>
          <ProjectTools
            commands={commands}
            selected={selected}
            epsPath={node?.path ?? []}
            tree={tree}
            isReflectionOpen={!!schedule?.reflectionOf}
            busy={action.busy}
            isReadOnly={isReadOnly}
            portfolioId={portfolioId}
            onPortfolio={setPortfolioId}
          />
          <div className="spacer" />
          <Message action={action} listing={listing} label={backend.label} />
        </>
      }
    >
      <ProjectTable
        rows={shown}
        selection={selection}
        collapsed={collapsed}
        onFocus={({ rowId }) => setSelection((before) => ({ ...before, focus: rowId }))}
        onPress={(row, press) => setSelection((before) => afterRowPress(before, tree, row, press))}
        onToggle={toggle}
        onDoubleClick={({ projectIds }) => open(projectIds)}
        onEnter={() => open(selected)}
        cells={cellsOf}
        above={isUnsaved && unsavedCells(schedule, action.busy ? undefined : () => void commands.save())}
        empty={listing.failed || (rows && isUnsaved) ? '' : rows ? none : 'Loading…'}
      />
      <p className="muted">
        Click a project, Ctrl+click or Shift+click for several, then Open: several projects open together as one
        network, each project a band. Double-click opens one. Select an EPS row before Add EPS… or Import XER… to put
        the new node or project under it.
      </p>
    </WindowPane>
  );
}

/** The tree of the listed projects, or of those of a portfolio. */
function useTree(
  rows: readonly ProjectListRow[] = [],
  epsList: readonly EpsPath[],
  portfolioIds: readonly string[] | undefined,
): readonly ProjectTreeRow[] {
  return useMemo(() => {
    // No portfolio and an empty portfolio differ: undefined leaves the rows unfiltered, while an
    // empty array makes an empty set and so shows no projects.
    const wanted = portfolioIds && new Set(portfolioIds);
    // Filtering goes over the listed rows, so ids that are no longer stored drop out: a portfolio
    // of a and c over the rows a and b leaves just a.
    const inPortfolio = wanted ? rows.filter(({ id }) => wanted.has(id)) : rows;
    // The count of activities comes from the figures, which are read after the list; until then a
    // project counts as 0.
    const projects = inPortfolio.map((row) => ({ ...row, activities: row.extras?.activities ?? 0 }));
    return projectTree(projects, epsList);
  }, [rows, epsList, portfolioIds]);
}

/** The stored ids of what is open: one project, or several that are open as one. */
function useOpenIds(backend: StorageBackend): ReadonlySet<string> {
  const copy = useStoredCopy();
  // Null unless several projects are open as one, which tells the memo below to fall back to the
  // single stored copy.
  const members = projectStore.useValue(({ schedule }) =>
    schedule && isMultiProject(schedule) ? schedule.projects : null,
  );
  return useMemo(() => {
    // A member that has no stored copy in this backend gives no id and is filtered out below: of
    // three open members with one never stored here, two ids remain. With nothing stored, the set
    // is empty.
    const ids = members?.map((member) => storedCopy(member, backend)?.id) ?? [copy?.id];
    return new Set(ids.filter((id) => id != null));
  }, [members, copy?.id, backend]);
}

interface MessageProps {
  action: ActionState;
  listing: Pick<ActionState, 'message' | 'failed'>;
  /** Stands there when nothing is to be told. */
  label: string;
}

/** What the last command came to, and how far the list has been read. */
function Message({ action, listing, label }: MessageProps) {
  // A failed listing is shown beside the command's message unless both say the same, so one cause
  // is not told twice. Mere progress gives way to whatever the command has to say.
  const isNews = listing.failed ? listing.message !== action.message : !action.message;
  return (
    <>
      <ActionMessage action={action} />
      {isNews && <ActionMessage action={listing} />}
      {!action.message && !listing.message && <span className="muted">{label}</span>}
    </>
  );
}
