/*
 * Shows the stored projects in one tab and the P6 import in the other, and turns clicks into
 * commands. Saving, opening and deleting go through one shared action, whose message stands below
 * both tabs, while a failure to list has a message of its own in the database tab. Saving and
 * deleting end by reading the list again; a successful opening closes the dialog instead.
 * ProjectTable holds no state: it gets the entries and hands the clicked one back to open or
 * remove.
 */
import { useState } from 'react';
import { formatDay, formatLocalDateTime } from '../../basics/dates';
import { hasProject } from '../../commands/command';
import { deleteProjects } from '../../commands/database/delete-projects';
import { openProjectFromBackend } from '../../commands/files/open-from-backend';
import { saveProjectToBackend } from '../../commands/files/save-to-backend';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { configStore } from '../../state/config-store';
import type { ProjectListTab } from '../../state/overlay-store';
import { projectStore } from '../../state/project-store';
import { useStoredCopy } from '../../state/stored-copy';
import { useTerms } from '../../state/terms';
import { mayOnlyRead } from '../../storage/administration';
import type { Choice } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { RowLink } from '../../ui/controls/row-link';
import { TabStrip } from '../../ui/controls/tabs';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { TitledDialog } from '../../ui/dialogs/titled-dialog';
import { ActionMessage, useAction } from '../../ui/use-action';
import { useListedProjects } from '../stored-projects/use-listed-projects';
import { P6ImportPanel } from './p6-import-panel';
import './project-database.css';

const tabs: readonly Choice<ProjectListTab>[] = [
  ['database', 'Database'],
  ['p6', 'Import from P6'],
];

interface ProjectDatabaseDialogProps {
  /**
   * Taken at the first render alone: a later change of it does not switch the tab.
   */
  initialTab: ProjectListTab;
  onClose: () => void;
}

/**
 * The projects of the place in use: the open one is saved there, and stored ones are opened or deleted. Others come from
 * Primavera P6.
 */
export function ProjectDatabaseDialog({ initialTab, onClose }: ProjectDatabaseDialogProps) {
  const [tab, setTab] = useState(initialTab);
  const [hasShownP6, setHasShownP6] = useState(false);
  // Setting state during rendering makes React render again before anything is shown, and the
  // check ends this after one extra pass. The flag is not reset, so the import panel is mounted
  // when its tab is first looked at and from then on just hidden.
  if (tab === 'p6' && !hasShownP6) setHasShownP6(true);
  const terms = useTerms();
  const backend = configStore.useValue((state) => state.backend);
  const isOpen = projectStore.useValue(hasProject);
  const copy = useStoredCopy();
  const [listed, reload] = useListedProjects();
  // Until the first answer listed has no value, and these stand in for it. The text in place of
  // the table therefore looks at listed itself to tell loading from a database without projects.
  const { entries, failure } = listed ?? { entries: [], failure: '' };
  const action = useAction();
  // A button with aria-disabled still takes clicks, so both save buttons ask for this again in
  // onClick.
  const canSave = isOpen && !action.busy;

  const save = (asNew: boolean) =>
    action.run(async ({ say }) => {
      say('Saving…');
      try {
        await saveProjectToBackend(asNew);
        return asNew ? 'Saved as a new project.' : 'Saved.';
      } finally {
        // Also after a failure, which still goes on to the action, as does the returned text after
        // a success.
        reload();
      }
    });
  const open = ({ id, code }: ProjectListEntry) =>
    action.run(async ({ say, isLatest }) => {
      say(`Opening ${code}…`);
      // The dialog stays when nothing was opened, or when isLatest no longer holds at the end of
      // the opening.
      if ((await openProjectFromBackend(id)) && isLatest()) onClose();
    });
  const remove = async ({ id, code, name }: ProjectListEntry) => {
    // Asked before the action starts, so a refusal leaves the action and its message untouched.
    if (!(await askBeforeLoss(`Delete ${code} – ${name} from the database?`))) return;
    await action.run(() => deleteProjects([id]).finally(reload));
  };

  return (
    <TitledDialog
      title={terms.projects}
      subtitle={backend.label}
      width={1180}
      className="project-database"
      onClose={onClose}
    >
      <TabStrip
        tabs={tabs}
        current={tab}
        onChange={setTab}
        className="project-database-tabs"
        currentClassName="active"
      />
      <div className="project-database-body" role="tabpanel" aria-label={tabs.find(([id]) => id === tab)?.[1]}>
        {/* An import goes on while the other tab is looked at. */}
        {hasShownP6 && (
          <div className="p6-import-panel" hidden={tab !== 'p6'}>
            <P6ImportPanel onClose={onClose} />
          </div>
        )}
        {tab === 'database' && (
          <>
            <div className="inline">
              <button
                type="button"
                className="tb primary"
                aria-disabled={!canSave}
                onClick={() => canSave && save(false)}
              >
                {copy ? 'Save' : 'Save to database'}
              </button>
              {copy && (
                <button
                  type="button"
                  className="tb framed"
                  aria-disabled={!canSave}
                  onClick={() => canSave && save(true)}
                >
                  Save as new
                </button>
              )}
            </div>
            {entries.length > 0 ? (
              <ProjectTable
                entries={entries}
                currentId={copy?.id}
                onOpen={open}
                onDelete={mayOnlyRead(backend) ? undefined : remove}
              />
            ) : (
              <p className="project-database-empty muted">
                {failure
                  ? 'The projects could not be listed.'
                  : listed
                    ? noneYet('projects in the database', 'Open or import a schedule, then Save.')
                    : 'Loading…'}
              </p>
            )}
            {failure !== action.message && <ActionMessage action={{ message: failure, failed: true }} />}
          </>
        )}
        <ActionMessage action={action} />
      </div>
    </TitledDialog>
  );
}

interface ProjectTableProps {
  entries: readonly ProjectListEntry[];
  currentId: string | undefined;
  onOpen: (entry: ProjectListEntry) => void;
  /** None while the user may delete nothing. */
  onDelete: ((entry: ProjectListEntry) => void) | undefined;
}

function ProjectTable({ entries, currentId, onOpen, onDelete }: ProjectTableProps) {
  const terms = useTerms();
  const columns: GridColumn<ProjectListEntry>[] = [
    {
      head: terms.project,
      // React calls a ref when the element comes and when another function is passed.
      // bringIntoView is the same function at each render, so a row that stays current is not
      // scrolled to again; one written in place here would scroll at every render.
      cell: ({ id, code }) => (
        <b title={code} aria-current={id === currentId} ref={id === currentId ? bringIntoView : null}>
          {code}
        </b>
      ),
    },
    { head: 'Name', cell: ({ name }) => name },
    { head: terms.dataDate, cell: ({ dataDate }) => formatDay(dataDate) },
    { head: 'Saved', cell: ({ updatedAt, version }) => `${formatLocalDateTime(updatedAt)} (v${version})` },
    { head: 'By', cell: ({ updatedBy }) => updatedBy },
    {
      head: '',
      align: 'right',
      cell: (entry) => (
        <>
          <RowLink verb="open" of={entry.code} onClick={() => onOpen(entry)} />
          {onDelete && <RowLink verb="delete" of={entry.code} onClick={() => onDelete(entry)} />}
        </>
      ),
    },
  ];
  // Opening goes through onOpen from the link as well as from the grid itself.
  return <Grid label={terms.projects} columns={columns} rows={entries} keyOf={({ id }) => id} onOpen={onOpen} />;
}

/** Once, when a row becomes the open project's: deleting another must leave the list where it is. */
function bringIntoView(element: HTMLElement | null): void {
  // React also passes null, when the element goes away or the ref is taken off it.
  element?.scrollIntoView({ block: 'center' });
}
