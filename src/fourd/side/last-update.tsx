/*
 * Sums up a schedule update from the record that it left: the data dates, the shift of the project
 * finish, the counts of tasks and links, a table of changed tasks and the codes of new ones.
 * Everything comes from that record and nothing is written back. The same signed shift of days is
 * drawn alike for the project and for single tasks.
 */
import { formatDay } from '../../basics/dates';
import { andMore } from '../../basics/texts';
import { formatDayShift } from '../../basics/time';
import { activityStatusLabels } from '../../core/fields/labels';
import type { ActivityChange } from '../../interchange/update/summary';
import type { LastUpdate } from '../../state/project-store';
import { cappedCodes, Section } from './sections';

/**
 * Of 42 changed tasks, 30 get a row and the line below the table stands for the other 12. New
 * tasks take only a code each, so far more of them are listed.
 */
const changesShown = 30;
const additionsShown = 200;

/** What changed when the open schedule was last updated from a file. */
export function LastUpdateSection({ update }: { update: LastUpdate }) {
  // A project shift of 0 is falsy and reads 'unchanged', as does a missing one. Removed tasks
  // appear only as a count, along with the links that were dropped with them.
  const { dataDateFrom, dataDateTo, finishShiftDays, changed, added, removed, keptLinks, droppedLinks } = update;
  return (
    <Section title="Last schedule update">
      <p className="figures">
        Data date {formatDay(dataDateFrom)} → <b>{formatDay(dataDateTo)}</b>
        <br />
        Project finish <b>{finishShiftDays ? <Shift days={finishShiftDays} /> : 'unchanged'}</b>
        <br />
        {changed.length} changed · {added.length} added · {removed.length} removed
        <br />
        Links kept: {keptLinks}
        {droppedLinks > 0 && <span className="bad phrase"> · dropped: {droppedLinks} (tasks removed)</span>}
      </p>
      {changed.length > 0 && (
        <table className="side-table changes">
          <thead>
            <tr>
              <th>Task</th>
              <th>Finish / status</th>
            </tr>
          </thead>
          <tbody>
            {changed.slice(0, changesShown).map((change, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two activities may have one Activity ID
              <Change key={index} change={change} />
            ))}
          </tbody>
        </table>
      )}
      {changed.length > changesShown && <p className="muted">{andMore(changed.length - changesShown)}</p>}
      {added.length > 0 && (
        <p>
          <b>New tasks (need links):</b> {cappedCodes(added, additionsShown)}
        </p>
      )}
    </Section>
  );
}

/**
 * The second cell holds only the parts that changed, so a row may show a shift, a status, a new
 * kind and a percentage, or just one of these. A null shift leaves its part out.
 */
function Change({ change }: { change: ActivityChange }) {
  const { code, name, finishShiftDays, statusFrom, statusTo, pctFrom, pctTo, becomes } = change;
  return (
    <tr>
      <td title={name}>{code}</td>
      <td>
        {finishShiftDays !== null && <Shift days={finishShiftDays} />}
        {statusFrom !== statusTo && (
          <span>{`${activityStatusLabels[statusFrom]} → ${activityStatusLabels[statusTo]}`}</span>
        )}
        {becomes && <span>{`Now ${becomes}`}</span>}
        {pctFrom !== pctTo && <span>{`${Math.round(pctFrom)}→${Math.round(pctTo)}%`}</span>}
      </td>
    </tr>
  );
}

function Shift({ days }: { days: number }) {
  // Positive days mean later and are marked bad, negative days mean earlier and are marked good: 3
  // is bad, -3 is good. Zero gets no class at all.
  return <span className={days > 0 ? 'bad' : days < 0 ? 'good' : undefined}>{formatDayShift(days)}</span>;
}
