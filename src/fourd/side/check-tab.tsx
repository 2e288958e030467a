import { formatShortDate } from '../../basics/time';
import { findActivityByCode } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore, type ScheduleReport } from '../../state/project-store';
import { LastUpdateSection } from './last-update';

const warningsShown = 60;

/** Shows what the planner should look at after the last scheduling run and the last update from a file. */
export function CheckTab() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const report = projectStore.useValue((state) => state.scheduleReport);
  const update = projectStore.useValue((state) => state.lastUpdate);
  if (!schedule) return null;
  return (
    <>
      <section>
        <h3>Last scheduling run</h3>
        {report ? (
          <Outcome schedule={schedule} report={report} />
        ) : (
          <p className="muted">Not scheduled yet. Press F9.</p>
        )}
      </section>
      {update && <LastUpdateSection update={update} />}
    </>
  );
}

function Outcome({ schedule, report }: { schedule: Schedule; report: ScheduleReport }) {
  const { error, projectFinish, previousFinish, criticalCount, warnings } = report;
  if (error) return <p className="bad">{error}</p>;
  const hasMoved = previousFinish !== null && previousFinish !== projectFinish;
  return (
    <>
      <p>
        Project finish <b>{formatShortDate(projectFinish)}</b>{' '}
        {hasMoved && (
          <span className={projectFinish > previousFinish ? 'bad' : 'good'}>
            (was {formatShortDate(previousFinish)})
          </span>
        )}
        <br />
        {criticalCount} critical activities · {warnings.length} warning(s)
      </p>
      <ul className="warnings">
        {warnings.slice(0, warningsShown).map((warning, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two activities with one Activity ID give the same text
          <li key={`${index} ${warning}`}>
            <Warning schedule={schedule} text={warning} />
          </li>
        ))}
        {warnings.length > warningsShown && <li className="muted">… and {warnings.length - warningsShown} more</li>}
      </ul>
    </>
  );
}

/** A warning, whose Activity ID leads to the activity. */
function Warning({ schedule, text }: { schedule: Schedule; text: string }) {
  const [code] = text.split(':', 1);
  const activity = findActivityByCode(schedule.activities, code);
  if (!activity) return text;
  const { selectActivity, setLeftTab } = projectStore.getState();
  const show = () => {
    selectActivity(activity.id);
    setLeftTab('activity');
  };
  return (
    <>
      <button type="button" className="link" onClick={show}>
        {code}
      </button>
      {text.slice(code.length)}
    </>
  );
}
