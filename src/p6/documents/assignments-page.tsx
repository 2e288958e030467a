/*
 * Lists what one document is assigned to, activities in one grid and WBS elements in another, and
 * offers a form to assign it to a further WBS element. The document gives only ids, so codes and
 * names are looked up in the schedule at each render. Unassigning from either grid goes through
 * one helper, and the grids differ in the target they pass to it.
 */
import { useMemo } from 'react';
import { commitSchedule } from '../../commands/commit-schedule';
import { assignDocument, type DocumentTarget, documentActivityIds, unassignDocument } from '../../core/edits/documents';
import { byId, findActivity } from '../../core/schedule/lookups';
import { isMemberRoot } from '../../core/schedule/member-ids';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { wbsChoices } from '../../panes/wbs-choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { AssignRow } from './assign-row';

/** An activity or a WBS element that a document belongs to. One without a code has been deleted. */
interface Owner {
  id: string;
  code?: string;
  name?: string;
}

/** The activities and the WBS elements that a document belongs to. */
export function AssignmentsPage({ schedule, document }: { schedule: Schedule; document: RegisterRow }) {
  const { wbs } = schedule;
  const { links } = document;
  // An id that the schedule no longer has becomes an owner with nothing but that id. Its row stays
  // in the grid, so the leftover assignment can still be seen and removed.
  const activities = documentActivityIds(document).map((id): Owner => findActivity(schedule.activities, id) ?? { id });
  const elements = (links?.wbs ?? []).map((id): Owner => byId(wbs).get(id) ?? { id });
  const otherElements = useMemo(() => {
    // A document without links gives undefined here, from which Set makes an empty set, so every
    // element then counts as unassigned.
    const assigned = new Set(links?.wbs);
    // Elements that isMemberRoot recognises are not offered. The filter touches the choices only:
    // one that is already linked still has its row in the grid above.
    return wbsChoices(wbs).filter(([id]) => !assigned.has(id) && !isMemberRoot(id));
  }, [wbs, links?.wbs]);
  const unassign = (target: DocumentTarget) =>
    commitSchedule((project) => unassignDocument(project, document.id, target), 'Unassign document');
  return (
    <>
      <div>
        <DisplayListHead>Activities</DisplayListHead>
        <Grid
          label="Activities"
          columns={ownerColumns('Activity ID', 'Activity Name')}
          rows={activities}
          keyOf={({ id }) => id}
          onRemove={({ id }) => unassign({ activityId: id })}
          removeLabel="Unassign"
          empty={noneYet('assigned activities', 'Select one in the Activities window and press Assign Activity.')}
          height={150}
        />
      </div>
      <div>
        <DisplayListHead>WBS</DisplayListHead>
        <Grid
          label="WBS"
          columns={ownerColumns('WBS Code', 'WBS Name')}
          rows={elements}
          keyOf={({ id }) => id}
          onRemove={({ id }) => unassign({ wbsId: id })}
          removeLabel="Unassign WBS"
          empty={noneYet('assigned WBS elements', 'Choose one below.')}
          height={110}
        />
      </div>
      <AssignRow
        prompt="Assign to WBS…"
        choices={otherElements}
        onAssign={(wbsId) =>
          commitSchedule((project) => assignDocument(project, document.id, { wbsId }), 'Assign document to WBS')
        }
      />
    </>
  );
}

/**
 * Serves both grids, which differ in their headings alone. An owner that is just { id } shows
 * "(deleted)" and a blank name; a code that is an empty string is not taken for a deleted one,
 * since ?? replaces only null and undefined.
 */
function ownerColumns(codeHead: string, nameHead: string): GridColumn<Owner>[] {
  return [
    { head: codeHead, width: 150, cell: ({ code }) => code ?? <span className="muted">(deleted)</span> },
    { head: nameHead, cell: ({ name }) => name },
  ];
}
