/*
 * Shows the organisation as a tree, with buttons that add, remove, cut, copy, paste and shift the
 * selected element and its details below. The selection is an id that is looked up again in the
 * schedule on each drawing, so edits made elsewhere show here too. Changes to the tree are commits
 * to the open project; the selection follows only once a commit has succeeded. Cut and Copy merely
 * note an element in a store outside the component, and Paste decides what becomes of it.
 */
import { UserRound } from 'lucide-react';
import { commitSchedule } from '../../commands/commit-schedule';
import { addRecord } from '../../core/edits/change-records';
import { indentedObs, moveObs, newObs, outdentedObs } from '../../core/edits/obs';
import { byId } from '../../core/schedule/lookups';
import { type ObsTreeRow, obsTree } from '../../core/schedule/obs';
import type { ObsNode, Schedule } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideArrows, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { TreeCell } from '../../ui/controls/tree-cell';
import { createStore } from '../../ui/create-store';
import { useCurrentRecord } from '../../ui/use-current-record';
import { deleteOrMergeObs } from './merge-obs';
import { ObsDetails } from './obs-details';
import './organisation.css';

/**
 * The presence of cutIn tells the two buttons apart: Cut sets it, Copy leaves it out.
 */
interface Taken {
  element: ObsNode;
  /** Of what is cut: the opening of the project that it is to be moved in, as other files may use its id as well. */
  cutIn?: number;
}

/** What Cut or Copy has taken. It outlives the dialog, so that an element can be brought into another project. */
const obsClipboard = createStore(() => ({ taken: null as Taken | null }));

/**
 * One shared list for a schedule without an organisation, so that obs stays the same object from
 * one drawing to the next.
 */
const none: readonly ObsNode[] = [];

const columns: GridColumn<ObsTreeRow>[] = [
  {
    head: 'OBS Name',
    cell: ({ node, depth }) => (
      <TreeCell depth={depth}>
        <UserRound size={13} aria-hidden /> {node.name}
      </TreeCell>
    ),
  },
];

/** Maintains the organisation: who can be made responsible for the project and for elements of its WBS. */
export function ObsDialog({ schedule }: { schedule: Schedule }) {
  const opened = projectStore.useValue((state) => state.opened);
  const { current: chosen, unnamed, select, selectNew } = useCurrentRecord(() => schedule.obs?.at(0)?.id ?? null);
  const taken = obsClipboard.useValue((state) => state.taken);
  const obs = schedule.obs ?? none;
  // Undefined when nothing is chosen and also when the chosen id is no longer in the list. The
  // buttons and the details below go by this, not by the id.
  const current = chosen === null ? undefined : byId(obs).get(chosen);

  // The new element goes under the selected one, or to the top when none is selected. It is
  // selected only if the commit went through, by selectNew, which lets the details put the focus
  // in its name.
  const add = (name?: string) => {
    const element = newObs(current?.id ?? null, name);
    if (commitSchedule((project) => addRecord(project, 'obs', element), 'Add OBS')) selectNew(element.id);
  };
  const remove = async (element: ObsNode) => {
    const next = await deleteOrMergeObs(schedule, element);
    // Undefined means that nothing was removed, so the selection stays. Null means removed with
    // nobody taking over, which clears the selection; otherwise the element that took over is
    // selected.
    if (next !== undefined) select(next?.id ?? null);
  };
  const move = (id: string, parentId: string | null, label: string) =>
    commitSchedule((project) => moveObs(project, id, parentId), label);
  const paste = ({ element, cutIn }: Taken) => {
    // A copy is a new element that takes over the name alone: "Site" is added as "Site (copy)"
    // under the selected one. The clipboard is kept, so the same copy can be pasted again.
    if (cutIn === undefined) return add(`${element.name} (copy)`);
    // A cut can be pasted once. It is cleared before the openings are compared, so one cut in
    // opening 3 and pasted in opening 4 is dropped without a move.
    obsClipboard.setState({ taken: null });
    if (cutIn === opened) move(element.id, current?.id ?? null, 'Move OBS');
  };
  // Gives a handler only where there is a place to go, and undefined otherwise. The place itself
  // is tested, not its parentId, because a parentId of null is a valid goal: the top level.
  const shift = (place: { parentId: string | null } | undefined) =>
    current && place ? () => move(current.id, place.parentId, `OBS ${current.name}`) : undefined;

  // Add is wrapped in a function of its own, since add takes an optional name and would otherwise
  // receive the click event as one. Cut leaves the tree as it is until Paste.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" onClick={() => add()} />
      <SideButton
        label="Del. / Merge"
        kind="delete"
        disabled={!current}
        onClick={() => current && void remove(current)}
      />
      <SideButton
        label="Cut"
        kind="cut"
        disabled={!current}
        onClick={() => current && obsClipboard.setState({ taken: { element: current, cutIn: opened } })}
      />
      <SideButton
        label="Copy"
        disabled={!current}
        onClick={() => current && obsClipboard.setState({ taken: { element: current } })}
      />
      <SideButton label="Paste" disabled={!taken} onClick={() => taken && paste(taken)} />
      <SideArrows
        left={shift(current && outdentedObs(obs, current.id))}
        right={shift(current && indentedObs(obs, current.id))}
      />
    </>
  );
  // The key gives each element its own details, so nothing typed or focused for one carries over
  // to the next.
  return (
    <P6DialogFrame title="Organizational Breakdown Structure" width={640} help="obs" foot={foot}>
      <div>
        <DisplayListHead>Current EPS/Projects</DisplayListHead>
        <Grid
          label="Organisation"
          columns={columns}
          rows={obsTree({ obs })}
          keyOf={({ node }) => node.id}
          isSelected={({ node }) => node.id === current?.id}
          onSelect={({ node }) => select(node.id)}
          isList
          isLong
          height={210}
          empty={noneYet('OBS elements', 'Press Add for the top one, such as the enterprise.')}
        />
      </div>
      {current ? (
        <ObsDetails key={current.id} schedule={schedule} element={current} isNew={current.id === unnamed} />
      ) : (
        <p className="muted no-obs">Select an element to see what it is responsible for.</p>
      )}
    </P6DialogFrame>
  );
}
