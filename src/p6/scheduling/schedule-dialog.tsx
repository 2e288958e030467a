/*
 * Asks for the dates of a scheduling run, stores them in the project and then schedules it. The
 * inputs live in local state until Schedule is pressed; then checkDialogDates has to agree, and
 * useLongRun starts run, after a notice if the project is large. The run commits the dates first,
 * closes the dialog and schedules last, with or without saving the log. View Log and Options open
 * other dialogs through the UI store.
 */
import { useState } from 'react';
import type { Time } from '../../basics/time';
import { commitSchedule } from '../../commands/commit-schedule';
import { runSchedule, runScheduleAndSaveLog } from '../../commands/run-schedule';
import { shownDataDate } from '../../core/edits/data-date';
import { withRunDays } from '../../core/edits/schedule-settings';
import type { Schedule } from '../../core/schedule/schedule';
import { P6Dialog } from '../../panes/dialog/p6-dialog';
import { HelpSideButton, SideAnswers, SideButton } from '../../panes/dialog/side-buttons';
import { closeP6Dialog, p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { CheckBox, Radio } from '../../ui/controls/choices';
import { DateInput } from '../../ui/controls/fields';
import { checkDialogDates } from '../../ui/dialogs/dialog';
import { useLongRun } from './long-run';

/** Sets the data date and the forecast start, and schedules the open project. */
export function ScheduleDialog({ schedule }: { schedule: Schedule }) {
  // A missing or an empty list of projects counts as one project.
  const projectCount = schedule.projects?.length || 1;
  const isSeveral = projectCount > 1;
  // Several projects start out with their own data dates. With one project this is false and its
  // radio disabled, so the date in the input applies.
  const [keepsOwnDates, setKeepsOwnDates] = useState(isSeveral);
  // The shown date is taken once, when the dialog opens, so a later change of the schedule does
  // not overwrite what was typed.
  const [dataDate, setDataDate] = useState(() => shownDataDate(schedule));
  const [forecastStart, setForecastStart] = useState<Time | null>(null);
  const [savesLog, setSavesLog] = useState(false);
  const hasLog = projectStore.useValue(({ scheduleReport }) => Boolean(scheduleReport?.log));
  const longRun = useLongRun(schedule);

  const run = () => {
    // A null data date stands for each project keeping its own, whatever date is still in the
    // input.
    const days = { dataDate: keepsOwnDates ? null : dataDate, forecastStart };
    // The dates must be in the project before it is scheduled, because the run calls below do not
    // receive them. If the commit is not taken, the dialog stays open and nothing is scheduled.
    if (!commitSchedule((project) => withRunDays(project, days), 'Data date')) return;
    closeP6Dialog();
    if (savesLog) runScheduleAndSaveLog();
    else runSchedule();
  };
  // Picking a date also switches the radio to it; otherwise a date typed while the projects keep
  // their own would be ignored by run.
  const chooseDataDate = (date: Time | null) => {
    setDataDate(date);
    setKeepsOwnDates(false);
  };

  // The notice stands among the buttons, so it can be seen while the dialog waits for a large run
  // to begin.
  const side = (
    <>
      <SideAnswers label="Schedule" onClick={() => checkDialogDates() && void longRun.start('Scheduling…', run)} />
      <SideButton label="View Log" disabled={!hasLog} onClick={() => p6UiStore.getState().open('scheduleLog')} />
      <HelpSideButton topic="schedule" />
      <SideButton label="Options..." kind="modify" onClick={() => p6UiStore.getState().open('scheduleOptions')} />
      {longRun.notice}
    </>
  );
  return (
    <P6Dialog title="Schedule" width={620} side={side}>
      <div className="form-lines">
        <span>Project(s) to schedule</span>
        <b>{projectCount}</b>
        <Radio
          group="data-date"
          label="All Projects use their own data date"
          checked={keepsOwnDates}
          disabled={!isSeveral}
          onChoose={() => setKeepsOwnDates(true)}
        />
        <span />
        <Radio
          group="data-date"
          label={isSeveral ? 'Apply selected data date to all open projects' : 'Current Data Date'}
          checked={!keepsOwnDates}
          onChoose={() => setKeepsOwnDates(false)}
        />
        <DateInput data-autofocus takesHour title="Data date" value={dataDate} onChange={chooseDataDate} />
        <span>Project Forecast Start Date</span>
        <DateInput takesHour title="Project forecast start date" value={forecastStart} onChange={setForecastStart} />
      </div>
      <hr className="rule" />
      <CheckBox
        label="Log to file (saves the schedule log as a text file after scheduling)"
        checked={savesLog}
        onChange={setSavesLog}
      />
    </P6Dialog>
  );
}
