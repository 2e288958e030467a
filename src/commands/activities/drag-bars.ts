import { ArrowLeftToLine, ArrowRightToLine } from 'lucide-react';
import { counted } from '../../basics/texts';
import { daysToWorkingDay, moveActivity, resizeActivity } from '../../core/edits/bar-edits';
import { linkChain } from '../../core/edits/relationships';
import { formatDate } from '../../core/fields/display';
import { type Activity, hoursToDo, type RelationshipType } from '../../core/schedule/activity';
import { type DatedActivity, hasDates } from '../../core/schedule/bar-dates';
import { dayHours, findActivity, hoursAsDays } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { isShownNow } from '../../state/table-rows';
import type { Command } from '../command';
import { commitSchedule, commitTyping, setStatusText } from '../commit-schedule';
import { movedText } from './moved-starts';
import { focusedActivity, hasSelection, onSelection } from './selection';

/** What dragging a bar does, for the keyboard: the bar of the focus row goes a working day back or on, if it can be seen. */
export const moveBarEarlier = movingByDay(-1, { label: 'Move Bar Earlier', icon: ArrowLeftToLine, keys: ['Ctrl+←'] });
export const moveBarLater = movingByDay(1, { label: 'Move Bar Later', icon: ArrowRightToLine, keys: ['Ctrl+→'] });

/** Moves the bar of an activity by calendar days, as one undo step. */
export function moveBar(activityId: string, days: number): void {
  const before = projectStore.getState().schedule;
  const moved = changeBar(activityId, days, moveActivity, 'Move');
  if (!moved) return;
  // No constraint holds what is scheduled by hand.
  if (moved.taskMode === 'manual') report(`${moved.code} moved to ${formatDate(moved.start)}.`);
  else report(movedText(before!, projectStore.getState().schedule!, [moved]));
}

/** Moves the end of an activity's bar by calendar days, as one undo step. */
export function resizeBar(activityId: string, days: number): void {
  const resized = changeBar(activityId, days, resizeActivity, 'Duration of');
  if (!resized) return;
  const duration = hoursAsDays(hoursToDo(resized), dayHours(projectStore.getState().schedule!, resized), 1)!;
  report(`${resized.code} remaining duration set to ${counted(duration, 'day')}.`);
}

/** Makes one activity the successor of another, unless it is already: the refusal says so in the words of the view. */
export function addLink(
  predecessorId: string,
  successorId: string,
  type: RelationshipType,
  already = 'is already a predecessor of',
): void {
  const predecessor = currentActivity(predecessorId);
  const successor = currentActivity(successorId);
  if (!predecessor || !successor || predecessor === successor) return;
  const link = (schedule: Schedule) => {
    const { schedule: linked, added } = linkChain(schedule, [predecessorId, successorId], type);
    if (added === 0) throw new Error(`${predecessor.code} ${already} ${successor.code}.`);
    return linked;
  };
  const pair = `${predecessor.code} → ${successor.code}`;
  if (commitSchedule(link, `Link ${pair}`)) report(`Linked ${pair} (${type}).`);
}

function movingByDay(way: -1 | 1, face: Pick<Command, 'label' | 'icon' | 'keys'>): Command {
  const run = onSelection((schedule, ids) => {
    const focus = focusedActivity();
    const activity = focus && isShownNow()(focus.id) ? focus : findActivity(schedule.activities, ids[0]);
    if (activity && hasDates(activity)) moveBar(activity.id, daysToWorkingDay(schedule, activity, way));
  });
  return { ...face, enabled: hasSelection, action: 'Moving the bar', run };
}

/** Gives the activity as it is afterwards; nothing when the change was not taken. */
function changeBar(
  activityId: string,
  days: number,
  change: (schedule: Schedule, activity: DatedActivity, days: number) => Schedule,
  verb: string,
): Activity | undefined {
  const activity = currentActivity(activityId);
  if (days === 0 || !activity || !hasDates(activity)) return undefined;
  const changed = (schedule: Schedule) => change(schedule, activity, days);
  const field = change === resizeActivity ? 'Edit remaining duration of' : verb;
  const isTaken = commitTyping(changed, `${verb} ${activity.code}`, `${field} ${activityId}`);
  return isTaken ? currentActivity(activityId) : undefined;
}

function currentActivity(id: string): Activity | undefined {
  const { schedule } = projectStore.getState();
  return schedule ? findActivity(schedule.activities, id) : undefined;
}

function report(outcome: string): void {
  setStatusText(`${outcome} Press F9 to reschedule.`);
}
