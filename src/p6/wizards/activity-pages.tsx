/*
 * Holds the wizard pages that fill in a planned activity: its WBS element, type, duration,
 * calendar and resources, and a closing summary. The pages have no state of their own. Each shows
 * the plan it is given and calls change with just the fields it sets, and the plan comes back
 * changed on the next render. Nothing is added to the schedule here; that is left to whoever holds
 * the plan.
 */
import { useMemo } from 'react';
import { remembered } from '../../basics/remembered';
import { counted } from '../../basics/texts';
import { treeRows } from '../../basics/tree';
import { standardCalendar } from '../../core/calendar/calendar';
import { usualUnits } from '../../core/cost/assignment-costs';
import type { ActivityPlan, PlannedResource } from '../../core/edits/activity-plan';
import { startHours } from '../../core/edits/new-activity';
import { formatNumber } from '../../core/fields/display';
import { activityTypeLabels } from '../../core/fields/labels';
import { distinctResources } from '../../core/merged-projects/same-resource';
import { isMilestone } from '../../core/schedule/activity';
import { activityCalendar, byId, wbsPaths, wbsTree } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { UnitsInput } from '../../panes/units-input';
import { choicesByName, labelChoices } from '../../ui/controls/choice-lists';
import { type Choice, RadioGroup, Select } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { Field, NumberInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ListBox, type ListEntry } from '../../ui/controls/list-box';
import { PickList } from '../../ui/controls/pick-list';
import { SummaryPage } from './common-pages';

interface ActivityPageProps {
  schedule: Schedule;
  plan: ActivityPlan;
  change: (fields: Partial<ActivityPlan>) => void;
}

/**
 * The label carries the full path as well as the name, because the entries are a flat list in tree
 * order and elements in different branches may share a name.
 */
const wbsEntries = remembered((wbs: readonly WbsNode[]): ListEntry[] =>
  treeRows(wbsTree(wbs)).map(({ node: { id, name } }) => ({ id, label: `${wbsPaths(wbs).get(id)} ${name}` })),
);

export function WbsPage({ schedule: { wbs }, plan, change }: ActivityPageProps) {
  // Without elements there is nothing to choose, and the plan keeps the wbsId it has.
  if (wbs.length === 0) return <EmptyList of="WBS elements">The activity goes under the project.</EmptyList>;
  return (
    <ListBox label="WBS" entries={wbsEntries(wbs)} current={plan.wbsId} onCurrent={(wbsId) => change({ wbsId })} />
  );
}

const activityTypes = labelChoices(activityTypeLabels);

export function ActivityTypePage({ plan, change }: ActivityPageProps) {
  return (
    <>
      <RadioGroup
        isBare
        label="Activity Type"
        options={activityTypes}
        value={plan.type}
        onChange={(type) => change({ type })}
      />
      <p className="muted">Resource Dependent activities follow their resources' calendars.</p>
    </>
  );
}

/**
 * Stands in for the calendars of a schedule that has none, so that the list of choices is not
 * empty. It is made once, so each render passes the same array.
 */
const standard = [standardCalendar()];

export function DurationPage({ schedule, plan, change }: ActivityPageProps) {
  const { calendars } = schedule;
  // A milestone shows 0 in a disabled field, but the plan's durationDays is left alone, so the
  // days return when the type is changed back. A typed -1 is stored as 0.
  return (
    <div className="halves narrow-first">
      <Field label="Original Duration (days)">
        <NumberInput
          min={0}
          step={0.5}
          disabled={isMilestone(plan)}
          value={isMilestone(plan) ? 0 : plan.durationDays}
          onChange={(days) => change({ durationDays: Math.max(0, days) })}
        />
      </Field>
      <Field label="Calendar">
        <Select
          options={choicesByName(calendars.length > 0 ? calendars : standard)}
          value={activityCalendar(schedule, plan).id}
          onChange={(calendarId) => change({ calendarId })}
        />
      </Field>
    </div>
  );
}

export function ResourcePage({ schedule, plan, change }: ActivityPageProps) {
  const known = byId(schedule.resources);
  // A planned resource that the schedule does not have gets no row. The columns and the remove
  // label rely on this when they look a resource up without checking for undefined.
  const rows = plan.resources.filter(({ id }) => known.has(id));
  // Resources already picked are left out, which keeps the ids in the plan unique; the grid uses
  // them as row keys. The memo depends on plan.resources being replaced, never altered in place,
  // as the changes below do.
  const choices = useMemo(() => {
    const picked = new Set(plan.resources.map(({ id }) => id));
    return distinctResources(schedule)
      .filter(({ id }) => !picked.has(id))
      .map((resource): Choice<string> => [resource.id, nameOf(resource)]);
  }, [schedule, plan.resources]);
  const pick = (id: string) => {
    // The units are a proposal worked out once, from the plan as it is when the resource is
    // picked. Changing the duration on an earlier page afterwards leaves the units in the plan as
    // they are.
    const units = usualUnits(known.get(id)!, startHours(schedule, plan));
    change({ resources: [...plan.resources, { id, units }] });
  };
  const columns: GridColumn<PlannedResource>[] = [
    { head: 'Resource', cell: ({ id }) => nameOf(known.get(id)!) },
    {
      head: 'Budgeted Units',
      width: 150,
      cell: (entry) => {
        const { code, unit } = known.get(entry.id)!;
        // The entry is found by identity, which works because the rows are the plan's own objects,
        // merely filtered. Entries without a row are kept too, since the whole of plan.resources
        // is mapped. Negative units become 0.
        const setUnits = (units: number) =>
          change({
            resources: plan.resources.map((other) =>
              other === entry ? { ...entry, units: Math.max(0, units) } : other,
            ),
          });
        return (
          <div className="inline">
            <UnitsInput title={`Budgeted Units of ${code}`} value={entry.units} onChange={setUnits} />
            <span>{unit}</span>
          </div>
        );
      },
    },
  ];
  // This return has to stay below useMemo: React needs the same hooks to run in the same order on
  // every render.
  if (schedule.resources.length === 0) {
    return <EmptyList of="resources">Add them in the Resources window.</EmptyList>;
  }
  return (
    <>
      <PickList prompt="Assign a resource…" options={choices} onPick={pick} />
      {rows.length > 0 && (
        <Grid
          label="Resources"
          columns={columns}
          rows={rows}
          keyOf={({ id }) => id}
          onRemove={(entry) => change({ resources: plan.resources.filter((other) => other !== entry) })}
          removeLabel={({ id }) => `Remove ${known.get(id)!.code}`}
        />
      )}
    </>
  );
}

function nameOf({ code, name }: Pick<Resource, 'code' | 'name'>): string {
  return `${code} – ${name}`;
}

export function ActivitySummary({ schedule, plan, fault }: ActivityPageProps & { fault: string | null }) {
  const { code, name, wbsId, type, predecessors, successors, resources } = plan;
  // Without an element this is false, and for an unknown one undefined; either way the sentence
  // leaves out its "under" part.
  const path = wbsId !== null && wbsPaths(schedule.wbs).get(wbsId);
  // A milestone has no length to tell, so the word replaces it. Another activity reads like "5 d
  // on Night shift".
  const duration = isMilestone(plan)
    ? 'milestone'
    : `${formatNumber(plan.durationDays)} d on ${activityCalendar(schedule, plan).name}`;
  const counts = [
    counted(predecessors.length, 'predecessor'),
    counted(successors.length, 'successor'),
    counted(resources.length, 'resource'),
  ];
  // Code and name are trimmed, and a blank name is replaced, just as the wizard does on finishing,
  // so the sentence shows what will be stored.
  return (
    <SummaryPage fault={fault}>
      Ready to add <b>{code.trim()}</b> {name.trim() || 'New Activity'}
      {path && ` under ${path}`}: {[activityTypeLabels[type], duration, ...counts].join(', ')}.
    </SummaryPage>
  );
}
