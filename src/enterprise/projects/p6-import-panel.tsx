/*
 * Lets the planner pick a P6 connection, list its projects, filter them and import one. Without P6
 * support in the backend it shows only a hint. Listing and importing run through one shared
 * action, which supplies the busy state, the messages and the test of whether an answer is still
 * wanted. A list is kept together with the connection it came from, and the filter works on that
 * list in memory without asking P6 again. A successful import closes the panel.
 */
import { useMemo, useState } from 'react';
import { formatDay } from '../../basics/dates';
import { withCapital } from '../../basics/texts';
import { pullFromP6 } from '../../commands/files/import-p6';
import type { P6Connection, P6ProjectRow } from '../../interchange/team/connections';
import { configStore } from '../../state/config-store';
import { useWords, type Words } from '../../state/terms';
import type { StorageBackend } from '../../storage/backend';
import { Select } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { RowLink } from '../../ui/controls/row-link';
import { SearchInput } from '../../ui/controls/search-input';
import { ActionMessage, useAction } from '../../ui/use-action';
import { useP6Connections } from '../settings/p6-connections/use-p6-connections';

/** Pulls a project out of Primavera P6, through a connection that the host or the team's server keeps. */
export function P6ImportPanel({ onClose }: { onClose: () => void }) {
  const backend = configStore.useValue((state) => state.backend);
  // The key mounts the panel afresh when the place changes, so that the connection, list and
  // filter of one place are not carried into another.
  if (backend.caps.p6) return <ImportThroughHost key={backend.place} backend={backend} onClose={onClose} />;
  return (
    <p className="project-database-empty muted">
      P6 connections need the desktop app or a Vantrel Server. Use Import schedule with an XER file instead.
    </p>
  );
}

/** The projects of a P6. Their ids mean something only there. */
interface ListedProjects {
  /**
   * Kept with the rows because an import has to go to the P6 they were read from, whatever the
   * selection says by then.
   */
  connection: P6Connection;
  projects: readonly SearchedProject[];
}

interface SearchedProject extends P6ProjectRow {
  /** What a filter is looked for in. */
  text: string;
}

/**
 * Limits the rows shown and not the search: a project far down the list is still found once the
 * filter leaves fewer matches before it.
 */
const mostShown = 300;

function ImportThroughHost({ backend, onClose }: { backend: StorageBackend; onClose: () => void }) {
  const { connections = [], action: reading } = useP6Connections(backend);
  const [chosenId, setChosenId] = useState<string>();
  const [listed, setListed] = useState<ListedProjects | null>(null);
  const [filter, setFilter] = useState('');
  const action = useAction();
  const words = useWords();
  // Remembered, so that the progress messages of an action, which also render the panel, do not
  // search the whole list again.
  const shown = useMemo(() => matching(listed?.projects ?? [], filter), [listed, filter]);
  // Falls back to the first connection, both before a choice is made and when the chosen one no
  // longer exists. It is undefined only when there are no connections.
  const chosen = connections.find(({ id }) => id === chosenId) ?? connections[0];

  // Has to stay below the hooks, since React needs the same hooks in the same order at each
  // render. The message beneath the hint tells how the reading of the connections went.
  if (!chosen) {
    return (
      <>
        <EmptyList of="P6 connections" className="project-database-empty muted">
          Add one in Settings › Primavera P6.
        </EmptyList>
        <ActionMessage action={reading} />
      </>
    );
  }

  // The typed filter stays and applies to the next list as well.
  const choose = (id: string) => {
    // What the connection before has still to answer is no longer wanted.
    action.forget();
    setListed(null);
    setChosenId(id);
  };
  const list = () =>
    action.run(async ({ say, isLatest }) => {
      say('Connecting to P6…');
      const rows = await backend.p6Projects(chosen.id);
      // Without this test, a slow answer from the former connection would bring back the list that
      // choose has just cleared.
      if (!isLatest()) return;
      // Lower case is made once for each row here and not at each key press. Code "A100" with name
      // "North Pier" gives "a100 north pier", so "100 n" finds it too, across the space.
      const projects = rows.map((row) => ({ ...row, text: `${row.code} ${row.name}`.toLowerCase() }));
      setListed({ connection: chosen, projects });
    });
  const importFrom = ({ connection }: ListedProjects, project: P6ProjectRow) =>
    action.run(async ({ say, isLatest }) => {
      say(`Importing ${project.code}…`);
      // Closes only if the import reports success; otherwise the list stays for another try.
      // Passing isLatest on lets the import itself see whether it is still wanted.
      if (await pullFromP6(backend, connection, project, isLatest)) onClose();
    });

  // The List button uses aria-disabled, which keeps it focusable but does not stop clicks, so its
  // handler tests busy itself.
  return (
    <div className="p6-import">
      <div className="p6-import-tools">
        <Select
          label="P6 connection"
          value={chosen.id}
          options={connections.map(({ id, name }) => [id, name])}
          onChange={choose}
        />
        <button type="button" className="tb primary" aria-disabled={action.busy} onClick={() => action.busy || list()}>
          List projects
        </button>
        {listed && <SearchInput title="Filter" placeholder="Filter…" value={filter} onChange={setFilter} />}
      </div>
      {listed ? (
        <Grid
          label="Projects in P6"
          columns={columnsOf((project) => importFrom(listed, project), action.busy, words)}
          rows={shown}
          keyOf={({ objectId }) => `${objectId}`}
          isLong
          empty={filter ? 'No project matches the filter.' : 'P6 shows no projects to this user.'}
        />
      ) : (
        <p className="project-database-empty muted">List the projects of this connection to import one.</p>
      )}
      {shown.length === mostShown && (
        <p className="muted">The first {mostShown} projects are shown. Type into the filter to find others.</p>
      )}
      <ActionMessage action={action} />
    </div>
  );
}

/** The first projects that hold a text. A company's P6 has tens of thousands. */
function matching(projects: readonly SearchedProject[], filter: string): SearchedProject[] {
  const wanted = filter.toLowerCase();
  const found: SearchedProject[] = [];
  for (const project of projects) {
    // Tested before a row is added, so the result never exceeds the limit and the rest of a long
    // list is not searched. The order of the list is kept.
    if (found.length === mostShown) break;
    if (project.text.includes(wanted)) found.push(project);
  }
  return found;
}

function columnsOf(
  onImport: (project: P6ProjectRow) => void,
  isBusy: boolean,
  words: Words,
): GridColumn<P6ProjectRow>[] {
  return [
    { head: 'Project ID', width: 200, cell: ({ code }) => <b>{code}</b> },
    { head: 'Name', cell: ({ name }) => name },
    { head: withCapital(words.dataDate), width: 110, cell: ({ dataDate }) => formatDay(Date.parse(dataDate)) },
    {
      head: '',
      width: 80,
      align: 'right',
      // While an action runs the link has no click handler, so a second import cannot be started
      // beside it.
      cell: (project) => (
        <RowLink verb="import" of={project.code} onClick={isBusy ? undefined : () => onImport(project)} />
      ),
    },
  ];
}
