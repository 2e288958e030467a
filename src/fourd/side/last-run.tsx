/*
 * Shows the report of the last scheduling run: either its error alone, or the project finish, the
 * counts and the warnings. Each warning is matched against the schedule, so that one which begins
 * with a known code becomes a link to that activity.
 */
import { formatDay } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { findActivityByCode } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore, type ScheduleReport } from '../../state/project-store';
import { CappedList, Section } from './sections';

const warningsShown = 60;

/** What the last scheduling run came to, or why it failed. */
export function LastRunSection({ schedule, report }: { schedule: Schedule; report: ScheduleReport }) {
  return (
    <Section title="Last scheduling run">
      {report.error ? <p className="bad">{report.error}</p> : <Outcome schedule={schedule} report={report} />}
    </Section>
  );
}

function Outcome({ schedule, report }: { schedule: Schedule; report: ScheduleReport }) {
  const { projectFinish, previousFinish, criticalCount, warnings } = report;
  // The finishes are compared as formatted days, so a shift that leaves the shown day the same is
  // not reported as a change. A later finish is marked bad and an earlier one good.
  const [finish, finishBefore] = [formatDay(projectFinish), formatDay(previousFinish)];
  return (
    <>
      <p className="figures">
        Project finish <b>{finish}</b>{' '}
        {previousFinish !== null && finishBefore !== finish && (
          <span className={projectFinish > previousFinish ? 'bad' : 'good'}>(was {finishBefore})</span>
        )}
        <br />
        {counted(criticalCount, 'critical task')} · {counted(warnings.length, 'warning')}
      </p>
      <CappedList items={warnings} most={warningsShown}>
        {(warning) => <Warning schedule={schedule} text={warning} />}
      </CappedList>
    </>
  );
}

/** A warning, whose Activity ID leads to the activity. */
function Warning({ schedule, text }: { schedule: Schedule; text: string }) {
  // The code is whatever stands before the first colon: "A100: no successor" gives "A100", and the
  // slice below puts ": no successor" after the link. Text without a colon is looked up whole, and
  // a text whose code matches no activity is shown plain.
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
