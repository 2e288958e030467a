/*
 * Draws one email schedule as a card, with its state, project, timing and last run. It keeps no
 * state: the texts come from the schedule and the props, and the links in the footer call back to
 * the owner, which does the editing, sending and deleting.
 */
import { formatLocalDateTime } from '../../basics/dates';
import { isRetried, type ReportRun, type ReportSchedule } from '../../core/reports/report-schedule';
import { describeSchedule } from '../../core/reports/schedule-texts';
import { RowLink } from '../../ui/controls/row-link';

interface ScheduleCardProps {
  schedule: ReportSchedule;
  /** The project that it reports on; null while none is chosen. */
  project: string | null;
  /**
   * Undefined as long as no run of this schedule is known; the line about it is then left out. A
   * status other than 'sent' is drawn as bad.
   */
  lastRun: ReportRun | undefined;
  /**
   * Leaves out the whole footer, so that none of the three callbacks can be reached.
   */
  isReadOnly: boolean;
  onEdit: () => void;
  /** Missing while a report is being sent. */
  onSend: (() => void) | undefined;
  onDelete: () => void;
}

export function ScheduleCard({ schedule, project, lastRun, isReadOnly, onEdit, onSend, onDelete }: ScheduleCardProps) {
  const { name, enabled, nextRunAt } = schedule;
  return (
    <article className="email-schedule" aria-label={name}>
      <header>
        <b>{name}</b>
        <span className={enabled ? 'good' : 'muted'}>{enabled ? 'On' : 'Paused'}</span>
      </header>
      <p className={project === null ? 'bad' : undefined}>
        {project ?? 'No project is chosen, so nothing can be sent.'}
      </p>
      <p>{describeSchedule(schedule)}</p>
      <p className="muted">
        Next: {nextRunAt ? formatLocalDateTime(nextRunAt) : '–'}
        {isRetried(schedule) && ', as the mail server failed'}
      </p>
      {lastRun && (
        <p className={lastRun.status === 'sent' ? 'good' : 'bad'}>
          Last: {formatLocalDateTime(lastRun.at)} – {lastRun.message}
        </p>
      )}
      {!isReadOnly && (
        <footer>
          <RowLink verb="edit" of={name} onClick={onEdit} />
          <RowLink verb="send now" of={name} onClick={onSend} />
          <RowLink verb="delete" of={name} onClick={onDelete} />
        </footer>
      )}
    </article>
  );
}
