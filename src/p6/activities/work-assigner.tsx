import { type ReactNode, useMemo, useState } from 'react';
import { counted } from '../../basics/texts';
import { earliest, latest } from '../../basics/time';
import { commitResult, setStatusText } from '../../commands/commit-schedule';
import { pricingTime } from '../../core/cost/assignment-costs';
import { priceAt } from '../../core/cost/rates';
import { formatNumber } from '../../core/fields/display';
import { byId, findActivity } from '../../core/schedule/lookups';
import type { Resource, Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { Grid } from '../../ui/controls/grid';

interface WorkAssignerProps<Assignee> {
  schedule: Schedule;
  /** "Resources" or "Roles". */
  noun: string;
  assignees: readonly Assignee[];
  /** They are told what a unit of somebody costs on the selected activities. */
  columns: (priceOf: (assignee: Assignee) => string) => readonly FittedColumn<Assignee>[];
  assign: (
    schedule: Schedule,
    activityIds: readonly string[],
    assignee: Assignee,
  ) => { schedule: Schedule; added: number };
  /** What the edit is called, and what has been assigned. */
  nameOf: (assignee: Assignee) => string;
  /** What can be done next. */
  advice?: string;
  empty: string;
}

/** A dialog that puts one resource or role to work on all selected activities. */
export function WorkAssigner<Assignee extends Resource | Role>(props: WorkAssignerProps<Assignee>): ReactNode {
  const { schedule, noun, assignees, columns, assign, nameOf, advice = '', empty } = props;
  const [selected] = useState(selectedInTableOrder);
  const [chosen, setChosen] = useState<string | null>(null);
  const assignee = byId(assignees).get(chosen ?? '');
  const priceOf = useMemo(() => pricesOn(schedule, selected), [schedule, selected]);

  const take = (taken: Assignee) => {
    const name = nameOf(taken);
    const result = commitResult((project) => assign(project, selected, taken), `Assign ${name}`);
    if (!result) return;
    closeP6Dialog();
    setStatusText(`Assigned ${name} to ${counted(result.added, 'activity')}.${advice}`);
  };
  const foot = (
    <>
      <SideAnswers
        label="Assign"
        kind="ok"
        disabled={!assignee || selected.length === 0}
        onClick={() => assignee && take(assignee)}
        cancel="Close"
      />
    </>
  );
  return (
    <P6DialogFrame title={`Assign ${noun} – ${counted(selected.length, 'activity')}`} width={820} foot={foot}>
      <Grid
        label={noun}
        columns={useFittedColumns(columns(priceOf), assignees, assignees)}
        rows={assignees}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === chosen}
        onSelect={({ id }) => setChosen(id)}
        isList
        isLong
        height={430}
        empty={empty}
      />
    </P6DialogFrame>
  );
}

/** Tells the price of the day on which work on some activities begins: that of the first, and of the last if it is another. */
function pricesOn(schedule: Schedule, activityIds: readonly string[]): (holder: Resource | Role) => string {
  const times = activityIds.map((id) => pricingTime(schedule, findActivity(schedule.activities, id)));
  const ends = [earliest(times) ?? 0, latest(times) ?? 0];
  return (holder) => [...new Set(ends.map((time) => formatNumber(priceAt(holder, time))))].join(' to ');
}
