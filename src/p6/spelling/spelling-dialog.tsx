import { type KeyboardEvent, memo, useMemo, useState } from 'react';
import { counted, onOneLine } from '../../basics/texts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { mapActivities, withPatch } from '../../core/edits/change-activities';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideGap } from '../../panes/dialog/side-buttons';
import { codeColumn, type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { visibleRows } from '../../state/table-rows';
import { Grid } from '../../ui/controls/grid';
import './spelling.css';

/** As many fields as a browser draws and checks without delay. */
const mostActivities = 500;

/** Lets the browser's spell checker look at the names of the activities that the table shows. */
export function SpellingDialog({ schedule }: { schedule: Schedule }) {
  const [visible] = useState(visibleRows);
  const activities = useMemo(
    () => visible.slice(0, mostActivities).flatMap((id) => findActivity(schedule.activities, id) ?? []),
    [visible, schedule.activities],
  );
  /** What was typed, by activity. */
  const [names, setNames] = useState<ReadonlyMap<string, string>>(new Map());
  const corrected = activities.filter(({ id, name }) => (names.get(id) ?? name) !== name).length;

  const apply = () => {
    const rename = (activity: Activity) => withPatch(activity, { name: names.get(activity.id) ?? activity.name });
    if (!commitSchedule((project) => mapActivities(project, rename), 'Spelling')) return;
    closeP6Dialog();
    setStatusText(`Corrected the names of ${counted(corrected, 'activity')}.`);
  };

  const foot = (
    <>
      <p className="muted">Misspelled words are underlined by your system dictionary. Correct them here.</p>
      <SideGap />
      <SideAnswers label={`Apply ${corrected || ''}`} disabled={corrected === 0} onClick={apply} />
    </>
  );
  return (
    <P6DialogFrame title="Check Spelling" wide foot={foot}>
      <NameList activities={activities} onChange={setNames} />
      {visible.length > mostActivities && (
        <p className="muted">First {mostActivities} activities shown; filter the table to check others.</p>
      )}
    </P6DialogFrame>
  );
}

interface NameListProps {
  activities: readonly Activity[];
  onChange: (change: (names: ReadonlyMap<string, string>) => ReadonlyMap<string, string>) => void;
}

/** The fields keep what is typed by themselves, as drawing hundreds of them again at every key would be slow. */
const NameList = memo(function NameList({ activities, onChange }: NameListProps) {
  const columns: FittedColumn<Activity>[] = [
    codeColumn('Activity ID', 140),
    {
      head: 'Activity Name',
      cell: ({ id, code, name }) => (
        // Browsers forget what they underlined in an input when it is left, but not in a text area.
        <textarea
          className="spelling-name"
          rows={1}
          spellCheck
          lang="en"
          aria-label={`Name of ${code}`}
          defaultValue={name}
          onChange={({ target }) => {
            const typed = onOneLine(target.value);
            // A pasted text may bring lines.
            if (typed !== target.value) target.value = typed;
            onChange((names) => new Map(names).set(id, typed));
          }}
          onKeyDown={moveThroughNames}
          // A long name is seen from its beginning again, as an input does by itself.
          onBlur={({ target }) => target.scrollTo(0, 0)}
        />
      ),
    },
  ];
  return (
    <Grid
      label="Activity names"
      columns={useFittedColumns(columns, activities, activities)}
      rows={activities}
      keyOf={({ id }) => id}
      empty="The table shows no activity. Change its filter, or expand its bands."
      height={460}
    />
  );
});

/** The arrows lead from name to name, as Tab does. */
function moveThroughNames(event: KeyboardEvent<HTMLTextAreaElement>): void {
  const row = event.currentTarget.closest('tr')!;
  const next = { ArrowDown: row.nextElementSibling, ArrowUp: row.previousElementSibling }[event.key];
  if (next === undefined) return;
  event.preventDefault();
  next?.querySelector('textarea')?.focus();
}
