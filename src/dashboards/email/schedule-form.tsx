/*
 * Edits a copy of an email schedule and hands it over only when the form is submitted. The fields
 * change one shared draft through a common function, while the recipients stay plain text until
 * then. Submitting passes on a function instead of a schedule; the checks run when the owner calls
 * it, so their errors arise within the owner's action. Beside the fields, the form shows which
 * filter and baseline are stored with the dashboard and when the draft would first be sent.
 */
import { type FormEvent, useState } from 'react';
import { formatLocalDateTime } from '../../basics/dates';
import { weekdayNames } from '../../basics/time';
import { splitAddresses } from '../../core/reports/addresses';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { isSameFilter, slicesText } from '../../core/reports/progress/slices';
import { nextRunTime, type ReportSchedule } from '../../core/reports/report-schedule';
import { formatUtcOffset } from '../../core/reports/schedule-texts';
import { applyDashboardBaseline } from '../../core/reports/setup/baseline-choices';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { Field, TextInput } from '../../ui/controls/fields';
import { AnswerButtons } from '../../ui/dialogs/answers';
import type { DashboardData } from '../data/use-dashboard-data';
import { useSchedules } from '../data/use-schedules';
import { projectChoices } from '../setup/project-choices';
import { reportsStore } from '../state/reports-store';

interface ScheduleFormProps {
  /** As it is stored. */
  dashboard: Dashboard;
  /** What the page shows of it. */
  shown: DashboardData;
  /** As it is when the form is opened. */
  schedule: ReportSchedule;
  /**
   * While true, submitting does nothing, so a second save cannot start during the first.
   */
  isBusy: boolean;
  /** Gets the schedule from a function, which throws a sentence as long as something is missing. */
  onSave: (schedule: () => ReportSchedule) => void;
  onCancel: () => void;
}

export function ScheduleForm({ dashboard, shown, schedule, isBusy, onSave, onCancel }: ScheduleFormProps) {
  // The prop only gives the starting value. Another schedule needs another key on the form, or the
  // old draft would stay.
  const [draft, setDraft] = useState(schedule);
  const [to, setTo] = useState(schedule.to.join('; '));
  const [cc, setCc] = useState(schedule.cc.join('; '));
  // Each call starts from the draft of this render, so fields that change together belong in one
  // call; a second call in the same event would undo the first.
  const change = (fields: Partial<ReportSchedule>) => setDraft({ ...draft, ...fields });
  const save = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    if (!isBusy) onSave(() => complete(draft, to, cc));
  };
  return (
    <form className="email-form" aria-label="Email schedule" noValidate onSubmit={save}>
      <Field label="Name">
        <TextInput autoFocus value={draft.name} onChange={(name) => change({ name })} />
      </Field>
      <ProjectField value={draft.projectId} onChange={(projectId) => change({ projectId })} />
      <Field label="To (separate with ; or ,)">
        <textarea
          rows={2}
          placeholder="owner@example.com; pm@example.com"
          value={to}
          onChange={({ target }) => setTo(target.value)}
        />
      </Field>
      <Field label="Cc">
        <TextInput value={cc} onChange={setCc} />
      </Field>
      <Field label="Subject">
        <TextInput value={draft.subject} onChange={(subject) => change({ subject })} />
      </Field>
      <Field label="Message">
        <textarea rows={4} value={draft.body} onChange={({ target }) => change({ body: target.value })} />
      </Field>
      <p className="muted">{'Placeholders: {project}, {date}, {datadate}'}</p>
      <Timing draft={draft} change={change} />
      <Formats draft={draft} change={change} />
      <StoredChoices dashboard={dashboard} shown={shown} projectId={draft.projectId} />
      <CheckBox label="Enabled" checked={draft.enabled} onChange={(enabled) => change({ enabled })} />
      <FirstSend draft={draft} />
      <div className="inline">
        <AnswerButtons ok="Save schedule" isBusy={isBusy} onCancel={onCancel} />
      </div>
    </form>
  );
}

/** What is saved. Throws a sentence when it could not be sent to anybody or would have nothing to send. */
function complete(draft: ReportSchedule, typedTo: string, typedCc: string): ReportSchedule {
  // Both fields are split before anything is checked, so one message names the wrong entries of
  // both. It comes before the check for recipients: someone whose only entry is mistyped reads
  // which one it is, not that none was added.
  const [to, cc] = [splitAddresses(typedTo), splitAddresses(typedCc)];
  const invalid = [...to.invalid, ...cc.invalid];
  if (invalid.length > 0) throw new Error(`Not an email address: ${invalid.join(', ')}`);
  // Addresses in Cc alone are not enough.
  if (to.valid.length === 0) throw new Error('Add at least one recipient.');
  if (!draft.projectId) throw new Error('Choose the project to report on.');
  if (draft.formats.length === 0) throw new Error('Choose PDF and/or Excel.');
  return { ...draft, to: to.valid, cc: cc.valid };
}

type StoredChoicesProps = Pick<ScheduleFormProps, 'dashboard' | 'shown'> & Pick<ReportSchedule, 'projectId'>;

/** What the mails show of the dashboard, whatever somebody looks at meanwhile. */
function StoredChoices({ dashboard, shown, projectId }: StoredChoicesProps) {
  // A hook has to run in every render, so without a project it gets an empty list. A null inside
  // the list would stand for the open project.
  const { scheduleOf } = useSchedules(projectId === null ? [] : [projectId]);
  // Null when no project is chosen or it cannot be read, undefined while it is being read. The
  // baseline is left out in both cases.
  const project = projectId === null ? null : scheduleOf(projectId);
  // Compares the baselines found in the shown project, not their ids. Two ids that are both not
  // found there give undefined twice and count as the same.
  const baselineOf = ({ baselineId }: Dashboard) => shown.project?.baselines?.find(({ id }) => id === baselineId);
  // The empty arrays vanish when flattened: if only the baseline differs, ['baseline'] is left and
  // the text says "another baseline".
  const others = [
    isSameFilter(shown.dashboard.slices, dashboard.slices) ? [] : 'filter',
    baselineOf(shown.dashboard) === baselineOf(dashboard) ? [] : 'baseline',
  ].flat();
  return (
    <p>
      Filter: {slicesText(project ?? null, dashboard.slices) || 'none'}
      <br />
      {project && (
        <>
          Baseline: {fillPlaceholders('{baseline}', applyDashboardBaseline(project, dashboard.baselineId))}
          <br />
        </>
      )}
      {others.length > 0 && <b>The page shows another {others.join(' and ')}. </b>}
      <span className="muted">
        Each mail has the filter and the baseline that are stored with the dashboard by then.
      </span>
    </p>
  );
}

interface ProjectFieldProps {
  value: string | null;
  onChange: (projectId: string | null) => void;
}

/**
 * The list has no null, so an empty string stands for no project and is turned back into null on
 * the way out.
 */
function ProjectField({ value, onChange }: ProjectFieldProps) {
  const projects = reportsStore.useValue((state) => state.projects);
  return (
    <>
      <Field label="Project (reports need a saved project)" className="above">
        <Select
          value={value ?? ''}
          options={projectChoices(projects, 'Choose…', value)}
          onChange={(id) => onChange(id || null)}
        />
      </Field>
      {projects.length === 0 && <p className="muted">Press Ctrl+S to save the open project. It then stands here.</p>}
    </>
  );
}

interface PartProps {
  draft: ReportSchedule;
  change: (fields: Partial<ReportSchedule>) => void;
}

const frequencies: readonly Choice<ReportSchedule['frequency']>[] = [
  ['daily', 'Daily'],
  ['weekly', 'Weekly'],
  ['monthly', 'Monthly'],
];

/**
 * Days 1 to 28 exist in every month. The end of the month has its own choice, stored as -1.
 */
const daysOfMonth: readonly Choice<number>[] = [
  ...Array.from({ length: 28 }, (_, index) => [index + 1, `${index + 1}`] as const),
  [-1, 'Last day'],
];

/**
 * The weekdays and the day of the month stay in the draft while another frequency hides them, so
 * they are back when it is chosen again.
 */
function Timing({ draft, change }: PartProps) {
  const { frequency, time, utcOffsetMinutes, weekdays, monthDay } = draft;
  // Sorts a new array, so the one in the draft stays untouched: Thursday's 4 in [1, 4] stays last
  // when 2 is added, giving [1, 2, 4]. Sorting as text is enough for single digits.
  const check = (day: number, isOn: boolean) =>
    change({ weekdays: isOn ? [...weekdays, day].sort() : weekdays.filter((other) => other !== day) });
  return (
    <>
      <div className="email-timing">
        <Select
          title="Frequency"
          value={frequency}
          options={frequencies}
          onChange={(chosen) => change({ frequency: chosen })}
        />
        <TextInput title="Time" type="time" value={time} onChange={(typed) => change({ time: typed })} />
        <Select
          title="UTC offset"
          value={utcOffsetMinutes}
          options={offsetChoices(utcOffsetMinutes)}
          onChange={(chosen) => change({ utcOffsetMinutes: chosen })}
        />
      </div>
      {frequency === 'weekly' && (
        <fieldset className="email-weekdays" aria-label="Weekdays">
          {weekdayNames.map((name, day) => (
            <CheckBox key={name} label={name} checked={weekdays.includes(day)} onChange={(isOn) => check(day, isOn)} />
          ))}
        </fieldset>
      )}
      {frequency === 'monthly' && (
        <Field label="Day of month">
          <Select value={monthDay} options={daysOfMonth} onChange={(chosen) => change({ monthDay: chosen })} />
        </Field>
      )}
    </>
  );
}

/**
 * Minutes ahead of UTC, negative to the west: -300 is five hours behind, 345 is 5:45 ahead.
 */
const utcOffsetChoices = [-300, -240, 0, 60, 120, 180, 240, 300, 330, 345, 360, 420, 480, 540, 600];
const regions = new Map([
  [240, ' (Gulf)'],
  [330, ' (India)'],
  [0, ' (UK)'],
]);

/** The usual offsets, with the one that is set in its place among them. */
function offsetChoices(own: number): Choice<number>[] {
  // The set keeps an offset that is already listed from appearing twice. An own offset of -210
  // lands between -240 and 0. Without the comparison the numbers would be sorted as text, with 120
  // before 60.
  const offsets = [...new Set([...utcOffsetChoices, own])].sort((a, b) => a - b);
  return offsets.map((minutes) => [minutes, formatUtcOffset(minutes) + (regions.get(minutes) ?? '')]);
}

/**
 * Formats are kept in the order in which they were ticked: taking PDF out and adding it again
 * leaves ['xlsx', 'pdf'].
 */
function Formats({ draft: { formats }, change }: PartProps) {
  const names = [
    ['pdf', 'PDF of the dashboard'],
    ['xlsx', 'Excel workbook'],
  ] as const;
  return names.map(([format, label]) => (
    <CheckBox
      key={format}
      label={label}
      checked={formats.includes(format)}
      onChange={(isOn) =>
        change({ formats: isOn ? [...formats, format] : formats.filter((other) => other !== format) })
      }
    />
  ));
}

/**
 * Worked out anew from the draft and the clock in each render, so it follows every change of the
 * timing before anything is saved.
 */
function FirstSend({ draft }: Pick<PartProps, 'draft'>) {
  try {
    return <p className="muted">First send: {formatLocalDateTime(nextRunTime(draft, Date.now()))}</p>;
  } catch {
    // A draft for which no time can be worked out only loses this line; an error thrown while
    // rendering would take the form with it.
    return null;
  }
}
