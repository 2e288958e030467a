/*
 * Lists the calendars of the project beside the details of the current one, with tools to add,
 * delete and choose the default. Only the chosen id is local state; the current calendar is looked
 * up from it in each render, and the tools and details work on that. The add and delete tools
 * commit first and move the selection only if that succeeded.
 */
import { Plus } from 'lucide-react';
import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { activitiesOnCalendar, addCalendar, deleteCalendar } from '../../core/edits/calendars';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { EmptyList } from '../../ui/controls/empty-list';
import { ListWithDetails } from '../../ui/controls/list-with-details';
import { ToolButton } from '../../ui/controls/tool-button';
import { useCurrentRecord } from '../../ui/use-current-record';
import { CalendarFields } from './calendar-fields';
import { HolidayList } from './holiday-list';
import { WorkdayList } from './workday-list';

/** Maintains the calendars of the open project. */
export function CalendarsDialog({ schedule }: { schedule: Schedule }) {
  const { current: chosen, unnamed, select, selectNew } = useCurrentRecord();
  const { calendars, defaultCalendarId, activities } = schedule;
  const known = byId(calendars);
  // The chosen calendar comes first, then the default, then the first in the list. So something is
  // shown before any choice is made and after the chosen one is deleted; only an empty list leaves
  // it undefined.
  const current = known.get(chosen ?? '') ?? known.get(defaultCalendarId ?? '') ?? calendars.at(0);
  // A calendar that has no entry in the counts is used by 0 activities. The counts are worked out
  // again with each call.
  const countOf = (id: string) => activitiesOnCalendar(activities).get(id) ?? 0;

  // The id is made beforehand so that the new calendar can be selected after the commit. The
  // current calendar is passed along as the one to copy, and is undefined when there is none yet.
  const add = () => {
    const id = makeId('cal');
    if (commitSchedule((project) => addCalendar(project, id, current), 'Add calendar')) selectNew(id);
  };
  const setDefault = (id: string) =>
    commitSchedule((project) => ({ ...project, defaultCalendarId: id }), 'Default calendar');
  // The count goes into the question, so the user sees how many activities are affected before
  // agreeing.
  const remove = async ({ id, name }: WorkCalendar) => {
    const moved = counted(countOf(id), 'activity moves', 'activities move');
    const question = `Delete ${name}? Its ${moved} to the default calendar.`;
    if (!(await scheduleIfConfirmed(question))) return;
    // Clearing the choice lets the lookup above fall back to the default calendar.
    if (commitSchedule((project) => deleteCalendar(project, id), 'Delete calendar')) select(null);
  };

  // A tool without a handler has nothing to do: the default cannot be set again, and the last
  // calendar cannot be deleted, which leaves one for the activities to move to.
  const tools = (
    <>
      <ToolButton icon={Plus} label="Add (copy)" onClick={add} />
      <ToolButton
        label="Set default"
        onClick={current && current.id !== defaultCalendarId ? () => setDefault(current.id) : undefined}
      />
      <ToolButton label="Delete" onClick={current && calendars.length > 1 ? () => void remove(current) : undefined} />
    </>
  );
  // CalendarFields is keyed by the id, so another calendar gets fresh inputs, and the focus for a
  // new name is set when they mount.
  return (
    <P6DialogFrame title="Calendars" width={1040}>
      <ListWithDetails
        title="Project calendars"
        entries={calendars.map(({ id, name }) => ({
          id,
          label: name,
          hint: `${id === defaultCalendarId ? '(default) ' : ''}${countOf(id)} act.`,
        }))}
        current={current?.id ?? null}
        onCurrent={select}
        tools={tools}
      >
        {current ? (
          <>
            <CalendarFields key={current.id} calendar={current} isNew={current.id === unnamed} />
            <HolidayList calendar={current} />
            <WorkdayList calendar={current} />
            <p className="muted">Calendar changes take effect when you schedule (F9).</p>
          </>
        ) : (
          <EmptyList of="calendars">Press Add for the first one.</EmptyList>
        )}
      </ListWithDetails>
    </P6DialogFrame>
  );
}
