/*
 * Shows the WBS as an indented grid with a toolbar above and the selected element's details beside
 * it. The selection is held as an id by useCurrentRecord and looked up in the schedule on each
 * render, so the tools and the details work on the element as it is now. Changes are committed as
 * functions of the project, after which the window draws the schedule it is given next. Deleting
 * is the one tool here that first checks for a refusal and asks the user.
 */
import { ArrowDown, ArrowLeft, ArrowRight, ArrowUp, Plus, Trash2, Wallet } from 'lucide-react';
import { countedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { remembered } from '../../basics/remembered';
import { counted } from '../../basics/texts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import {
  addWbsElement,
  deleteWbsElement,
  indentWbsElement,
  moveWbsElement,
  outdentWbsElement,
  wbsDeletionRefusal,
  wbsRows,
} from '../../core/edits/wbs';
import type { Activity } from '../../core/schedule/activity';
import { countedActivities } from '../../core/schedule/counted';
import { byId, wbsPaths } from '../../core/schedule/lookups';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import { WindowPane } from '../../panes/window-pane';
import { noneYet } from '../../ui/controls/empty-list';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { useCurrentRecord } from '../../ui/use-current-record';
import { openBudgetsDialog } from '../budgets/open-budgets-dialog';
import { wbsColumns } from './wbs-columns';
import { WbsDetailsPane } from './wbs-details-pane';

/** The work breakdown structure of the open project as an indented list, with the details of the selected element. */
export function WbsWindow({ schedule }: { schedule: Schedule }) {
  const { wbs } = schedule;
  const { current, unnamed, select, selectNew } = useCurrentRecord();
  // This is undefined when nothing is selected and also when the selected id is no longer in the
  // list, as after a deletion. The tools that need an element then get no handler, and the details
  // are left out.
  const element = current === null ? undefined : byId(wbs).get(current);

  // The id is made before the commit so that the same id can be selected afterwards. Selection
  // waits for the commit to succeed; otherwise it would point at an element that does not exist.
  const add = (parentId: string | null) => {
    const id = makeId('wbs');
    if (commitSchedule((project) => addWbsElement(project, id, parentId), 'Add WBS')) selectNew(id);
  };
  // Gives a click handler for the selected element, or undefined without one. The edit gets the
  // project at the time of the click, not the schedule of this render.
  const moving = (label: string, edit: (project: Schedule, id: string) => Schedule) =>
    element && (() => void commitSchedule((project) => edit(project, element.id), label));

  // Add makes a sibling of the selected element by using its parent, or a top-level element when
  // nothing is selected. Add Child uses the selected element as the parent. Outdenting is offered
  // just to elements that have a parent, as a top-level one has no level to move up to.
  const tools = (
    <>
      <ToolButton icon={Plus} label="Add" onClick={() => add(element?.parentId ?? null)} />
      <ToolButton icon={Plus} label="Add Child" onClick={element && (() => add(element.id))} />
      <ToolButton icon={Trash2} label="Delete" onClick={element && (() => void askToDelete(schedule, element))} />
      <span className="separator" />
      <IconButton
        icon={ArrowUp}
        title="Move up"
        onClick={moving('Move WBS', (project, id) => moveWbsElement(project, id, -1))}
      />
      <IconButton
        icon={ArrowDown}
        title="Move down"
        onClick={moving('Move WBS', (project, id) => moveWbsElement(project, id, 1))}
      />
      <IconButton
        icon={ArrowLeft}
        title="Move left (outdent)"
        onClick={element?.parentId ? moving('Outdent WBS', outdentWbsElement) : undefined}
      />
      <IconButton icon={ArrowRight} title="Move right (indent)" onClick={moving('Indent WBS', indentWbsElement)} />
      <span className="separator" />
      <ToolButton icon={Wallet} label="Budgets…" onClick={() => openBudgetsDialog(element?.id ?? null)} />
      <div className="spacer" />
      <span className="muted">{counted(wbs.length, 'WBS element')}</span>
    </>
  );
  // The key makes React build the details anew for another element, so that a milestone waiting
  // for its name in one element is not remembered in the next.
  return (
    <WindowPane
      tools={tools}
      details={element && <WbsDetailsPane key={element.id} schedule={schedule} element={element} />}
    >
      <PrintableGrid
        label="WBS"
        columns={wbsColumns(schedule, activityCounts(countedActivities(schedule.activities)), unnamed)}
        rows={wbsRows(wbs)}
        keyOf={({ node }) => node.id}
        isSelected={({ node }) => node.id === current}
        onSelect={({ node }) => select(node.id)}
        empty={noneYet('WBS elements', 'Press Add for the first one; Add Child puts others below it.')}
        isLong
      />
    </WindowPane>
  );
}

/** By the element that they are directly in. */
const activityCounts = remembered((activities: readonly Activity[]) => countedBy(activities, ({ wbsId }) => wbsId));

async function askToDelete(schedule: Schedule, { id }: WbsNode): Promise<void> {
  // A refusal is told in the status line, and the question is not asked at all.
  const refusal = wbsDeletionRefusal(schedule, id);
  if (refusal) return setStatusText(refusal);
  // This counts the schedule's activities as they stand, while the Activities column counts what
  // countedActivities returns, so the two numbers may differ.
  const count = activityCounts(schedule.activities).get(id) ?? 0;
  // With three activities the question adds "Its 3 activities move to the parent."; with none it
  // adds nothing.
  const moving = count > 0 ? ` Its ${counted(count, 'activity moves', 'activities move')} to the parent.` : '';
  if (!(await scheduleIfConfirmed(`Delete WBS ${wbsPaths(schedule.wbs).get(id)}?${moving}`))) return;
  // The answer may come much later than the click, so the deletion is applied to the project
  // passed in now, not to the schedule that the question was worded from.
  commitSchedule((project) => deleteWbsElement(project, id), 'Delete WBS');
}
