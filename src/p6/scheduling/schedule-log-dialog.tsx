/*
 * Shows a schedule log section by section, with a button that saves it as text and a link that
 * leads to the activities a section names. The log comes from the last scheduling report or, if
 * that has none, is built from the schedule at hand. Long sections start closed and are cut on the
 * screen, while the saved file is made from the uncut log.
 */
import { formatLocalDateTime, withShownDays } from '../../basics/dates';
import { remembered } from '../../basics/remembered';
import { showActivities } from '../../commands/activities/show-activities';
import { buildScheduleLog, formatScheduleLog, type LogSection } from '../../core/engine/schedule-log';
import { activityKey } from '../../core/merged-projects/members';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { saveBlob } from '../../platform/files';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import './schedule-log-dialog.css';

/** A section is open at first when it has fewer lines than this. */
const manyLines = 40;
/** More are only in the file. */
const mostLines = 500;

/** The log of the last scheduling run; before any, that of the project as it stands. */
export function ScheduleLogDialog({ schedule }: { schedule: Schedule }) {
  const report = projectStore.useValue((state) => state.scheduleReport);
  const log = report?.log ?? unscheduledLog(schedule);
  // This tests the log and not just the report, so that the title never gives a time of scheduling
  // for a log built from the project as it stands.
  const time = report?.log ? `– ${formatLocalDateTime(new Date(report.at).toISOString())}` : '(not scheduled yet)';
  const save = () =>
    saveBlob(`schedule-log-${schedule.projectCode}.txt`, formatScheduleLog(schedule, log), 'text/plain');
  const foot = (
    <>
      <SideButton label="Save as text file" onClick={save} />
      <SideGap />
      <SideButton label="Close" primary onClick={closeP6Dialog} />
    </>
  );
  return (
    <P6DialogFrame title={`Schedule Log ${time}`} wide foot={foot}>
      <div className="stack">
        {log.sections.map((section) => (
          <Section key={section.title} schedule={schedule} section={section} />
        ))}
      </div>
    </P6DialogFrame>
  );
}

/**
 * The constant stands below the component that uses it, which works because it is read at render,
 * after the module has loaded.
 */
const unscheduledLog = remembered((schedule: Schedule) => buildScheduleLog(schedule));

function Section({ schedule, section: { title, lines } }: { schedule: Schedule; section: LogSection }) {
  const select = () => {
    // Several lines may name the same activity; the set lets it count once.
    const named = new Set(lines.map(({ activity }) => activity));
    // Lines name activities by key, not by id, so the ids are found by comparing the key of each
    // activity. They come out in the order of the schedule, not of the log.
    const ids = schedule.activities.filter((one) => named.has(activityKey(schedule, one))).map(({ id }) => id);
    closeP6Dialog();
    showActivities(ids);
  };
  // A section with 1 to 39 lines starts open; an empty one, or one with 40 or more, starts closed.
  // Of 620 lines, 500 are shown and the closing line speaks of the other 120. The link appears if
  // at least one line names an activity, and it also covers lines that were cut.
  return (
    <section className="log-section">
      <details open={lines.length > 0 && lines.length < manyLines}>
        <summary>{title}</summary>
        {lines.length === 0 && <p className="muted">none</p>}
        {lines.slice(0, mostLines).map(({ text }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a log never changes, and two lines may be alike
          <p key={place}>{withShownDays(text)}</p>
        ))}
        {lines.length > mostLines && (
          <p className="muted">The other {lines.length - mostLines} are in the text file.</p>
        )}
      </details>
      {lines.some(({ activity }) => activity) && (
        <button type="button" className="link" onClick={select}>
          select these
        </button>
      )}
    </section>
  );
}
