/*
 * Edits the exceptions and work weeks of the calendars and saves them in a single commit. The
 * edits are a list of new calendars and a map from calendar id to its whole edited working time,
 * and the schedule is not touched before OK. Each render works out the chosen calendar and its
 * working time from the store and these edits, then hands them to the preview and to the page of
 * the current tab, whose changes come back through one function. The selected weekdays and the
 * typed times are kept here as well, so they outlast a change of tab.
 */
import { useState } from 'react';
import { makeId } from '../../basics/ids';
import { monthStart, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { byId, defaultCalendar, memberCalendar } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { applyWorkingTime, type WorkingTime, workingTimeOf } from '../../core/tasks/working-time/exceptions';
import {
  calendarsInUse,
  saveWorkingTime,
  type WorkingTimeEdits,
} from '../../core/tasks/working-time/save-working-time';
import { isHalfTyped } from '../../core/tasks/working-time/time-rows';
import { closeMspDialog } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { TabStrip } from '../../ui/controls/tabs';
import { ToolButton } from '../../ui/controls/tool-button';
import { showInDialog } from '../../ui/dialogs/dialog';
import { askForText } from '../../ui/dialogs/questions';
import { FormRow } from '../dialogs/form-row';
import { MspDialogFrame } from '../dialogs/msp-dialog-frame';
import { CalendarPreview } from './calendar-preview';
import { ExceptionsPage } from './exceptions-page';
import { whatFollows } from './what-follows';
import { type TypedTimes, WorkWeeksPage } from './work-weeks-page';
import './working-time.css';

const tabs = [
  ['exceptions', 'Exceptions'],
  ['weeks', 'Work Weeks'],
] as const;

/** Says of a calendar that work without one of its own goes by it; where several projects are open, in which of them. */
function roleOf(schedule: Schedule, id: string): string {
  const { projects } = schedule;
  // Without a list of projects there is one default calendar to compare with.
  if (!projects?.length) return defaultCalendar(schedule).id === id ? ' (Project Calendar)' : '';
  // A calendar can serve several projects: with codes A and B it reads "(Project Calendar of A,
  // B)".
  const codes = projects.filter(({ key }) => memberCalendar(schedule, key).id === id).map(({ code }) => code);
  return codes.length > 0 ? ` (Project Calendar of ${codes.join(', ')})` : '';
}

/**
 * Shared by every opening of the dialog, so the list and the map in it must be copied and not
 * changed in place.
 */
const noEdits: WorkingTimeEdits = { added: [], edited: new Map() };
const monday: ReadonlySet<number> = new Set([1]);

/** The exceptions and the work week of each calendar. What is edited stays here until OK, also from calendar to calendar. */
export function ChangeWorkingTimeDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  const [edits, setEdits] = useState(noEdits);
  const [chosen, setChosen] = useState<string | null>(null);
  const [tab, setTab] = useState<(typeof tabs)[number][0]>('exceptions');
  // Cut to the start of a UTC day, because the preview finds the picked day by comparing for
  // equality.
  const [day, setDay] = useState<Time>(() => utcDayStart(schedule.dataDate ?? wallClockNow()));
  const [month, setMonth] = useState(() => monthStart(day));
  const [weekdays, setWeekdays] = useState(monday);
  // Kept here and not in the page, so that saving can check for half typed rows even while the
  // other tab is shown.
  const [typed, setTyped] = useState<TypedTimes | null>(null);

  const usual = defaultCalendar(schedule);
  const calendars = [...calendarsInUse(schedule), ...edits.added];
  // Falls back to the default calendar as long as none is chosen.
  const calendar = byId(calendars).get(chosen ?? '') ?? usual;
  const time = edits.edited.get(calendar.id) ?? workingTimeOf(calendar);
  // Copies the map and stores the whole working time, not just the changed fields. It builds on
  // the edits of this render, so a second call before the next render would replace the first.
  const change = (fields: Partial<WorkingTime>) =>
    setEdits({ ...edits, edited: new Map(edits.edited).set(calendar.id, { ...time, ...fields }) });
  const choose = (id: string) => {
    setChosen(id);
    // The typed rows hold the week of the calendar they were typed for. Kept on, they would write
    // that week into the newly chosen calendar.
    setTyped(null);
  };
  // The month follows the day, which the arrow keys of the preview rely on when they cross into
  // another month.
  const pick = (picked: Time) => {
    setDay(picked);
    setMonth(monthStart(picked));
  };
  const create = async () => {
    const name = (await askForText('Name of the new calendar:', `Copy of ${calendar.name}`))?.trim();
    // A cancelled question and a blank name both end here with nothing created.
    if (!name) return;
    // The copy starts from the working time as edited so far, including what is not saved yet, and
    // has an id of its own so that later edits are kept apart from the source.
    const copy = { ...applyWorkingTime(calendar, time), id: makeId('cal'), name };
    setEdits({ ...edits, added: [...edits.added, copy] });
    choose(copy.id);
  };
  const save = () => {
    if (typed?.rows.some(isHalfTyped)) {
      // Brings the rows in question into view before the message about them; nothing has been
      // saved at this point.
      setTab('weeks');
      showInDialog('Working times need two times such as 08:00 and 17:00, the later one at the right.');
      return;
    }
    // When the commit does not go through, the dialog stays open with its edits.
    if (!commitSchedule((now) => saveWorkingTime(now, edits), 'Change Working Time')) return;
    closeMspDialog();
    // This render's schedule is still the one from before the commit, while the store already has
    // the new one, so the two can be compared.
    const news = whatFollows(schedule, projectStore.getState().schedule!);
    if (news) setStatusText(news);
  };
  return (
    <MspDialogFrame
      title="Change Working Time"
      width={760}
      onOk={save}
      extra={<ToolButton label="Create New Calendar…" onClick={() => void create()} />}
    >
      <FormRow label="For calendar:" wide>
        <Select
          value={calendar.id}
          options={calendars.map(({ id, name }) => [id, name + roleOf(schedule, id)])}
          onChange={choose}
        />
      </FormRow>
      <p className="muted">Calendar '{calendar.name}' is a base calendar.</p>
      <CalendarPreview calendar={calendar} time={time} month={month} onMonth={setMonth} day={day} onDay={pick} />
      <div className="working-time-pages">
        <TabStrip
          tabs={tabs}
          current={tab}
          onChange={setTab}
          className="working-time-tabs"
          currentClassName="on"
          keepsEnter
        />
        <div role="tabpanel" aria-label={tabs.find(([key]) => key === tab)![1]}>
          {tab === 'exceptions' ? (
            <ExceptionsPage
              key={calendar.id}
              exceptions={time.exceptions}
              day={day}
              onChange={(exceptions) => change({ exceptions })}
            />
          ) : (
            <WorkWeeksPage
              week={time.week}
              onChange={(week) => change({ week })}
              days={weekdays}
              onDays={setWeekdays}
              typed={typed}
              onTyped={setTyped}
            />
          )}
        </div>
      </div>
    </MspDialogFrame>
  );
}
