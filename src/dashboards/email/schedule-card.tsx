import { formatLocalDateTime } from '../../basics/time';
import type { ReportRun, ReportSchedule } from '../../core/reports/report-schedule';
import { describeSchedule } from '../../core/reports/schedule-texts';

interface ScheduleCardProps {
  schedule: ReportSchedule;
  lastRun: ReportRun | undefined;
  isReadOnly: boolean;
  onEdit: () => void;
  /** Missing while a report is being sent. */
  onSend: (() => void) | undefined;
  onDelete: () => void;
}

export function ScheduleCard({ schedule, lastRun, isReadOnly, onEdit, onSend, onDelete }: ScheduleCardProps) {
  const { name, enabled, nextRunAt } = schedule;
  return (
    <article className="email-schedule" aria-label={name}>
      <header>
        <b>{name}</b>
        <span className={enabled ? 'good' : 'muted'}>{enabled ? 'On' : 'Paused'}</span>
      </header>
      <p>{describeSchedule(schedule)}</p>
      <p className="muted">Next: {nextRunAt ? formatLocalDateTime(nextRunAt) : '–'}</p>
      {lastRun && (
        <p className={lastRun.status === 'sent' ? 'good' : 'bad'}>
          Last: {formatLocalDateTime(lastRun.at)} – {lastRun.message}
        </p>
      )}
      {!isReadOnly && (
        <footer>
          <button type="button" className="link" onClick={onEdit}>
            edit
          </button>
          <button type="button" className="link" aria-disabled={!onSend} onClick={onSend}>
            send now
          </button>
          {/* The second press of a double click would meet the next card, which has moved up by then. */}
          <button type="button" className="link" onClick={({ detail }) => detail < 2 && onDelete()}>
            delete
          </button>
        </footer>
      )}
    </article>
  );
}
