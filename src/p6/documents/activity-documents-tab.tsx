/*
 * Shows the documents assigned to one activity in a grid, and lets the user unassign one, assign
 * another from a list or make a new one. The rows and the choices are both worked out from the
 * registers in the project store, so the tab holds no state of its own and follows the store.
 * Changes to the project go through commitSchedule, as a function from one project to the next
 * with a label. Editing a document is left to its own window, which a title or a newly made
 * document opens.
 */
import { Plus } from 'lucide-react';
import { useMemo } from 'react';
import { makeId } from '../../basics/ids';
import { commitSchedule } from '../../commands/commit-schedule';
import {
  activityDocuments,
  assignDocument,
  documentTitle,
  isDeliverable,
  unassignDocument,
} from '../../core/edits/documents';
import { addRegisterRow } from '../../core/edits/registers';
import type { RegisterRow } from '../../core/schedule/schedule';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { AssignRow } from './assign-row';
import { openDocumentWindow } from './document-window';
import './documents.css';

/** The documents that belong to an activity. */
export function ActivityDocumentsTab({ activityId }: { activityId: string }) {
  // Undefined while there is no schedule or it has no registers. The next line turns that into an
  // empty list, so the rest needs no check.
  const registers = projectStore.useValue(({ schedule }) => schedule?.registers);
  const all = registers?.documents ?? none;
  const assigned = activityDocuments(all, activityId);
  const others = useMemo(() => {
    // The set compares row objects, not ids. It relies on activityDocuments handing back the very
    // rows of the list it is given; a copied row would be offered here although it is assigned
    // already.
    const own = new Set(assigned);
    return all
      .filter((document) => !own.has(document))
      .map((document): Choice<string> => [document.id, documentTitle(document)]);
  }, [all, assigned]);
  const create = () => {
    // Made before the commit, because the same id has to go into the new row and then open the
    // window. A commit that returns false opens nothing.
    const id = makeId('documents');
    if (commitSchedule((project) => addRegisterRow(project, 'documents', id, activityId), 'New document'))
      openDocumentWindow(id);
  };
  return (
    <div className="details low activity-documents">
      <Grid
        label="Documents of the activity"
        columns={columns}
        rows={assigned}
        keyOf={({ id }) => id}
        onRemove={({ id }) =>
          commitSchedule((project) => unassignDocument(project, id, { activityId }), 'Unassign document')
        }
        removeLabel="Unassign"
        empty={noneYet('assigned documents', 'Assign one below, or make a new one.')}
      />
      <div className="inline">
        {all.length > 0 && (
          <AssignRow
            prompt="Assign a document…"
            choices={others}
            onAssign={(id) =>
              commitSchedule((project) => assignDocument(project, id, { activityId }), 'Assign document')
            }
          />
        )}
        <ToolButton icon={Plus} label="New document" onClick={create} />
        <ToolButton label="WPs & Docs window" onClick={() => p6UiStore.getState().show('documents')} />
        {all.length === 0 && (
          <small className="muted">
            The project has no documents yet. A new one can then be assigned to other activities too.
          </small>
        )}
      </div>
    </div>
  );
}

/**
 * One array shared by all renders. A fresh one each time would count as a change and make the memo
 * above run again.
 */
const none: readonly RegisterRow[] = [];

/**
 * Kept outside the component because the cells depend on their row alone, so the grid gets the
 * same array at each render.
 */
const columns: readonly GridColumn<RegisterRow>[] = [
  {
    head: 'Title',
    cell: (document) => {
      const title = documentTitle(document);
      return (
        <button type="button" className="link" title={title} onClick={() => openDocumentWindow(document.id)}>
          {title}
        </button>
      );
    },
  },
  { head: 'Reference No.', width: 180, cell: ({ values }) => values['Reference No.'] },
  { head: 'Version', width: 90, cell: ({ values }) => values.Version },
  { head: 'Status', width: 190, cell: ({ values }) => values.Status },
  { head: 'Deliverable', width: 90, cell: (document) => isDeliverable(document) && 'Yes' },
];
