/*
 * Links one activity to any number of others, as their successor or their predecessor. Two thin
 * dialogs differ only in side and title, and a shared one finds the selected activity or asks for
 * a selection. The chooser then searches the other activities, gathers ticks by id and turns them
 * into pairs, which are committed together with one type and one lag. The list only draws what it
 * is given and reports ticks back.
 */
import { useId, useMemo, useState } from 'react';
import { formatDay } from '../../basics/dates';
import { toggled } from '../../basics/lists';
import { counted } from '../../basics/texts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { type LinkedPair, linkPairs } from '../../core/edits/relationships';
import { activityProjectCode, isMultiProject } from '../../core/merged-projects/members';
import { type Activity, type RelationshipType, relationshipTypes } from '../../core/schedule/activity';
import { searchActivities } from '../../core/schedule/activity-search';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideGap } from '../../panes/dialog/side-buttons';
import { type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { plainChoices } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { Field, NumberInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import './tick-list.css';
import { SearchInput } from '../../ui/controls/search-input';

/**
 * What the ticked activities become for the selected one. It is also the noun that is counted in
 * the status text.
 */
type Side = 'predecessor' | 'successor';

/** Links the selected activity to others that are to come before it. */
export function AssignPredecessorsDialog({ schedule }: { schedule: Schedule }) {
  return <AssignRelationshipsDialog schedule={schedule} side="predecessor" title="Assign Predecessors" />;
}

/** Links the selected activity to others that are to come after it. */
export function AssignSuccessorsDialog({ schedule }: { schedule: Schedule }) {
  return <AssignRelationshipsDialog schedule={schedule} side="successor" title="Assign Successors" />;
}

interface DialogProps {
  schedule: Schedule;
  side: Side;
  title: string;
}

function AssignRelationshipsDialog({ schedule, side, title }: DialogProps) {
  // Fixed on opening; only the first selected row is used, even if more are selected.
  const [selected] = useState(selectedInTableOrder);
  // Looked up by id in the schedule of each render, so the chooser gets the activity as it is now.
  // If there is none, the request to select one is shown instead.
  const activity = findActivity(schedule.activities, selected[0] ?? '');
  if (activity) return <LinkChooser side={side} title={title} schedule={schedule} activity={activity} />;
  return (
    <P6DialogFrame title={title}>
      <p>Select an activity first.</p>
    </P6DialogFrame>
  );
}

const typeChoices = plainChoices(relationshipTypes);

/** As many rows as somebody may look through. */
const mostListed = 400;

interface LinkChooserProps extends DialogProps {
  activity: Activity;
}

function LinkChooser({ side, title, schedule, activity }: LinkChooserProps) {
  const { activities } = schedule;
  const [search, setSearch] = useState('');
  // Kept by id outside the list, which is built anew for each search. Ticks therefore survive a
  // search, and the number on the Assign button can include activities that are not listed at the
  // moment.
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set());
  // Finish to start without lag is the starting choice; all ticked activities get the same type
  // and lag.
  const [type, setType] = useState<RelationshipType>('FS');
  const [lagDays, setLagDays] = useState(0);
  // Undefined unless several projects are open, and the list takes that as the sign to leave out
  // its project column.
  const projectOf = useMemo(
    () => (isMultiProject(schedule) ? (one: Activity) => activityProjectCode(schedule, one) : undefined),
    [schedule],
  );
  // The activity itself is left out, so it cannot be linked to itself. The search stops at 400
  // results, and a full list brings up the note below it, even if exactly 400 match.
  const found = useMemo(
    () => searchActivities(activities, search, mostListed, ({ id }) => id !== activity.id),
    [activities, search, activity.id],
  );

  const assign = () => {
    // A pair has the predecessor first. With B selected and A ticked, the predecessor side gives
    // [A, B] and the successor side [B, A].
    const pairs = [...ticked].map((id): LinkedPair => (side === 'predecessor' ? [id, activity.id] : [activity.id, id]));
    // Linked ahead of the commit, because the name of the commit needs the number of links added.
    // That is why the function given to the commit takes no schedule and just returns the finished
    // one.
    const { schedule: linked, added } = linkPairs(schedule, pairs, type, lagDays);
    // Unless the commit goes through, the dialog stays open and keeps its ticks.
    if (!commitSchedule(() => linked, `Assign ${counted(added, side)}`)) return;
    closeP6Dialog();
    setStatusText(`Assigned ${counted(added, side)} to ${activity.code}.`);
  };
  const foot = (
    <>
      <Field label="Type">
        <Select value={type} options={typeChoices} onChange={setType} />
      </Field>
      <Field label="Lag (days)">
        <NumberInput step={0.5} value={lagDays} onChange={setLagDays} />
      </Field>
      <SideGap />
      <SideAnswers
        label={`Assign (${ticked.size})`}
        kind="ok"
        disabled={ticked.size === 0}
        onClick={assign}
        cancel="Close"
      />
    </>
  );
  return (
    <P6DialogFrame title={`${title} – ${activity.code}`} wide foot={foot}>
      <SearchInput title="Search Activity ID or name" value={search} onChange={setSearch} />
      <TickList
        // Another search is another list, to be read from its top.
        key={search}
        activities={found}
        all={activities}
        projectOf={projectOf}
        ticked={ticked}
        onTick={(id) => setTicked(toggled(ticked, id))}
        empty={
          search.trim() ? 'No other activity has this in its ID or name.' : 'The project has no other activity yet.'
        }
      />
      {found.length === mostListed && (
        <p className="muted">The first {mostListed} activities are listed; search for others.</p>
      )}
    </P6DialogFrame>
  );
}

interface TickListProps {
  activities: readonly Activity[];
  /** Those of the project, so that another search moves no column. */
  all: readonly Activity[];
  /** Where several projects are open, which may share an Activity ID. */
  projectOf: ((activity: Activity) => string) | undefined;
  ticked: ReadonlySet<string>;
  onTick: (id: string) => void;
  empty: string;
}

function TickList({ activities, all, projectOf, ticked, onTick, empty }: TickListProps) {
  // A prefix for the ids of the checkboxes, so that they cannot clash with other elements of the
  // page that carry an activity id.
  const list = useId();
  /** All of a row ticks it. */
  const text = (head: string, width: number | undefined, textOf: (activity: Activity) => string) => ({
    head,
    ...(width && { width, text: textOf }),
    // The label points to the checkbox in the row's first column, so a click on any text ticks it.
    // Both places must build the id in the same way.
    cell: (activity: Activity) => (
      <label htmlFor={`${list}-${activity.id}`} title={textOf(activity)}>
        {textOf(activity)}
      </label>
    ),
  });
  // The name is the one text column without a width, and so passes neither a width nor a text for
  // fitting. The project column is there only when several projects are open.
  const columns: FittedColumn<Activity>[] = [
    {
      head: '',
      width: 34,
      align: 'center',
      // Several labels point to this checkbox, so it gets a name of its own: code, name and
      // project, without those that are empty. Otherwise the dates would be read out as part of
      // its name too.
      cell: (activity) => (
        <input
          type="checkbox"
          id={`${list}-${activity.id}`}
          aria-label={[activity.code, activity.name, projectOf?.(activity)].filter(Boolean).join(' ')}
          checked={ticked.has(activity.id)}
          onChange={() => onTick(activity.id)}
        />
      ),
    },
    text('Activity ID', 110, ({ code }) => code),
    text('Activity Name', undefined, ({ name }) => name),
    ...(projectOf ? [text('Project ID', 110, projectOf)] : []),
    text('Start', 90, ({ start }) => formatDay(start)),
    text('Finish', 90, ({ finish }) => formatDay(finish)),
  ];
  return (
    <div className="tick-list">
      <Grid
        label="Activities"
        columns={useFittedColumns(columns, all, all)}
        rows={activities}
        keyOf={({ id }) => id}
        isList
        isLong
        height={430}
        empty={empty}
      />
    </div>
  );
}
