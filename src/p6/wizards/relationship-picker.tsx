/*
 * Edits the links of a planned activity on one side, either its predecessors or its successors.
 * Typed text is searched for among the schedule's activities, and a pick by click or Enter appends
 * a link to the list, whose type and lag are then changed in the grid. The list belongs to the
 * caller: each change hands a new array to set, and just the typed text is kept here.
 */
import { type KeyboardEvent, useRef, useState } from 'react';
import type { ActivityPlan, PlannedLink } from '../../core/edits/activity-plan';
import { activityProjectCode, isMultiProject, projectNote } from '../../core/merged-projects/members';
import { type Activity, relationshipTypes } from '../../core/schedule/activity';
import { searchActivities } from '../../core/schedule/activity-search';
import { findActivity } from '../../core/schedule/lookups';
import { activityMember, type InProject } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { fieldColumns } from '../../panes/field-columns';
import { codeColumn, useFittedColumns } from '../../panes/fitted-columns';
import { plainChoices } from '../../ui/controls/choice-lists';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { SearchInput } from '../../ui/controls/search-input';

interface RelationshipPickerProps {
  schedule: Schedule;
  planned: ActivityPlan;
  list: readonly PlannedLink[];
  set: (list: PlannedLink[]) => void;
  /** The ids of activities that may not be picked. */
  exclude: readonly string[];
}

const mostFound = 8;
const typeChoices = plainChoices(relationshipTypes);

/** The activities that a new one is linked with on one side, and a search that adds others. */
export function RelationshipPicker({ schedule, planned, list, set, exclude }: RelationshipPickerProps) {
  const { activities } = schedule;
  const [typed, setTyped] = useState('');
  const search = useRef<HTMLInputElement>(null);
  // Holds the activities linked on this side as well as the excluded ones. Leaving them out of the
  // search keeps each id in the list once, and the grid needs that for its row keys.
  const taken = new Set([...exclude, ...list.map(({ id }) => id)]);
  const projectOf = (one: InProject) => activityMember(schedule, one);
  const find = (isOwn: boolean) =>
    searchActivities(activities, typed, mostFound, (one) => {
      // The last comparison splits the matches: with isOwn true it passes activities of the
      // planned one's project, with false those of other projects.
      return !taken.has(one.id) && (projectOf(one) === projectOf(planned)) === isOwn;
    });
  // Matches from the planned activity's own project come first. Each search may give 8, and the
  // sum is cut to 8: 5 own and 8 others leave 5 own and 3 others. Blank text finds nothing rather
  // than everything.
  const found = typed.trim() === '' ? [] : [...find(true), ...find(false)].slice(0, mostFound);
  const pick = ({ id }: Activity) => {
    // A new link starts as finish to start without lag; both can be changed in the grid.
    set([...list, { id, type: 'FS', lagDays: 0 }]);
    setTyped('');
    // Clearing the text removes the list of matches, along with the button that was clicked, so
    // the focus is put back for the next search.
    search.current!.focus();
  };
  const pickFirst = (event: KeyboardEvent) => {
    // Enter in a blank field keeps its usual effect.
    if (event.key !== 'Enter' || typed.trim() === '') return;
    // Once something is typed, the usual effect of Enter is stopped even when nothing is found, so
    // a failed search does not trigger it.
    event.preventDefault();
    if (found.length > 0) pick(found[0]);
  };
  // A link whose activity cannot be found still gets a row, with "?" as its code, and can be
  // removed.
  const codeOf = ({ id }: PlannedLink) => findActivity(activities, id)?.code ?? '?';
  const projectCodeOf = ({ id }: PlannedLink) => {
    const activity = findActivity(activities, id);
    return activity && activityProjectCode(schedule, activity);
  };
  // The search keeps the focus, and columns wait for that: they are to have room for what will be found.
  const [idColumn] = useFittedColumns([codeColumn<Activity>('Activity ID', 110)], activities, activities);
  const { choice, number } = fieldColumns<PlannedLink>(
    (link, fields) => set(list.map((other) => (other === link ? { ...link, ...fields } : other))),
    codeOf,
  );
  // The project column appears just when several projects are open together. Type and lag are
  // edited through fieldColumns, which replaces the changed link by identity and keeps the order
  // of the list.
  const columns: GridColumn<PlannedLink>[] = [
    { ...idColumn, cell: codeOf },
    { head: 'Activity Name', cell: ({ id }) => findActivity(activities, id)?.name },
    ...(isMultiProject(schedule) ? [{ head: 'Project ID', width: 110, cell: projectCodeOf }] : []),
    choice('Relationship Type', 'type', typeChoices, 128),
    number('Lag (d)', 'lagDays', 70, { step: 0.5 }),
  ];
  return (
    <>
      <SearchInput
        ref={search}
        title="Find activity ID or name"
        value={typed}
        onChange={setTyped}
        onKeyDown={pickFirst}
      />
      {typed.trim() !== '' && (
        <ul className="wizard-found">
          {found.map((activity) => (
            <li key={activity.id}>
              <button type="button" onClick={() => pick(activity)}>
                + <b>{activity.code + projectNote(schedule, activity, planned)}</b> {activity.name}
              </button>
            </li>
          ))}
          {found.length === 0 && <li className="muted">No other activity has this in its ID or name.</li>}
        </ul>
      )}
      {list.length > 0 && (
        <Grid
          label="Relationships"
          columns={columns}
          rows={list}
          keyOf={({ id }) => id}
          onRemove={(link) => set(list.filter((other) => other !== link))}
          removeLabel={(link) => `Remove ${codeOf(link)}`}
        />
      )}
    </>
  );
}
