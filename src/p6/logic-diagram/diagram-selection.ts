import type { KeyboardEvent, MouseEvent } from 'react';
import { projectStore } from '../../state/project-store';
import { isMenuKey, wayOfKey } from '../../ui/keys';
import { below } from '../../ui/menus/menu-list';
import { afterPress } from '../../ui/rows/row-selection';
import { showRowMenu } from '../table/table-menus';
import { type DiagramPlan, neighbourOf } from './diagram-plan';

/** The id of the element that is the bar of an activity. */
export function barElementId(activityId: string): string {
  return `p6l-bar-${activityId}`;
}

/** Selects the activity of a bar. With Ctrl or Shift it joins the others: bars have no order for a range. */
export function selectBar({ ctrlKey, metaKey, shiftKey }: MouseEvent, activityId: string): void {
  const { selectedActivities: ids, selectedActivity: focus, setActivitySelection } = projectStore.getState();
  const press = { range: false, add: ctrlKey || metaKey || shiftKey, menu: false };
  const after = afterPress({ ids, focus, anchor: null }, noOrder, activityId, press);
  setActivitySelection(after.ids, after.focus);
}

const noOrder = { count: 0, idAt: () => undefined, placeOf: () => undefined };

export function showBarMenu(event: MouseEvent, activityId: string): void {
  event.preventDefault();
  showRowMenu({ x: event.clientX, y: event.clientY }, activityId);
}

/** Moves the selection from bar to bar, and opens the menu of the selected one. */
export function handleDiagramKeys(event: KeyboardEvent, plan: DiagramPlan, rowsPerPage: number): void {
  if (event.altKey || event.ctrlKey || event.metaKey) return;
  const { selectedActivity, selectActivity } = projectStore.getState();
  const bar = selectedActivity === null ? undefined : plan.bars.get(selectedActivity);
  const way = wayOfKey(event.key, rowsPerPage);
  if (way) selectActivity((bar ? neighbourOf(plan, bar, ...way) : plan.rows[0].bars[0]).activity.id);
  else if (isMenuKey(event) && bar) showMenuBelow(bar.activity.id);
  else return;
  event.preventDefault();
  event.stopPropagation();
}

function showMenuBelow(activityId: string): void {
  const element = document.getElementById(barElementId(activityId));
  if (element) showRowMenu(below(element), activityId);
}
