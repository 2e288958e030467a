/*
 * Lets the user set the project's own dates and shows, as plain output, the dates that follow from
 * its activities. The inputs write through editProject, and the changed schedule comes back as the
 * `project` prop. Scheduled finish, start and baseline are derived in datesOf and cannot be edited
 * here.
 */
import { formatDay } from '../../basics/dates';
import { remembered } from '../../basics/remembered';
import { shownDataDate, withDataDay } from '../../core/edits/data-date';
import { type ProjectDay, shownProjectDay, withProjectDay } from '../../core/edits/project-details';
import type { Activity } from '../../core/schedule/activity';
import { baselineWord } from '../../core/schedule/assigned-baseline';
import type { Schedule } from '../../core/schedule/schedule';
import { baselineEnds, earliestStart, latestFinish } from '../../core/schedule/span';
import { FieldGroup } from '../../ui/controls/choices';
import { DateInput, Field } from '../../ui/controls/fields';
import { editProject } from './edit-project';

/** The days that are set for the project, beside those that its activities have come to. */
export function DateDetails({ project }: { project: Schedule }) {
  const { start, finish, baseline } = datesOf(project.activities);
  // Makes the input for one project day; `field` names the edit and also selects the day that is
  // read and written. An emptied input passes its null on to withProjectDay, unlike the data date
  // below.
  const day = (field: ProjectDay, label: string) => (
    <Field label={label}>
      <DateInput
        takesHour
        isTakenLate
        title={label}
        value={shownProjectDay(project, field)}
        onChange={(date) => editProject(field, (current) => withProjectDay(current, field, date))}
      />
    </Field>
  );
  // The data date ignores null, so emptying its input makes no edit and the schedule keeps the
  // date it had. A missing baseline start gives a single dash, even if there is a finish; a start
  // without a finish gives the start followed by a dash.
  return (
    <>
      <FieldGroup label="Schedule Dates">
        <div className="form-lines wide">
          {day('plannedStart', 'Project Planned Start')}
          {day('mustFinishBy', 'Must Finish By')}
          <Field label="Data Date">
            <DateInput
              takesHour
              isTakenLate
              title="Data Date"
              value={shownDataDate(project)}
              onChange={(date) => date !== null && editProject('dataDate', (current) => withDataDay(current, date))}
            />
          </Field>
          <Field label="Finish (scheduled)">
            <output>{formatDay(finish) || '—'}</output>
          </Field>
        </div>
      </FieldGroup>
      <FieldGroup label="Anticipated Dates">
        <div className="form-lines wide">
          {day('anticipatedStart', 'Anticipated Start')}
          {day('anticipatedFinish', 'Anticipated Finish')}
        </div>
      </FieldGroup>
      <FieldGroup label="Actual and Baseline">
        <div className="form-lines wide">
          <Field label="Start">
            <output>{formatDay(start) || '—'}</output>
          </Field>
          <Field label={`${baselineWord(project)} Start / Finish`}>
            <output>
              {baseline.start === null ? '—' : `${formatDay(baseline.start)} – ${formatDay(baseline.finish) || '—'}`}
            </output>
          </Field>
        </div>
      </FieldGroup>
    </>
  );
}

/**
 * Depends on the activities alone, so edits that leave that array as it is, such as a new Must
 * Finish By, need no new search through it.
 */
const datesOf = remembered((activities: readonly Activity[]) => ({
  start: earliestStart(activities),
  finish: latestFinish(activities),
  baseline: baselineEnds(activities),
}));
