/*
 * Lets the user pick a budget owner and shows four pages about it. The choice is kept as a WBS id,
 * with null for the project, and the owner is worked out from it and the schedule in every render.
 * That owner then drives the picker's value, the responsible manager and the pages, so they stay
 * in step.
 */
import { useMemo, useState } from 'react';
import { isMultiProject } from '../../core/merged-projects/members';
import { obsPath, responsibleObs } from '../../core/schedule/obs';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { DetailTabs } from '../../ui/controls/tabs';
import { BudgetLog } from './budget-log';
import { budgetOwner, ownerChoices } from './budget-owner';
import { BudgetSummary } from './budget-summary';
import './budgets.css';
import { Funding } from './funding';
import { budgetsWbsId } from './open-budgets-dialog';
import { SpendingPlan } from './spending-plan';

/** Keeps the money of the project and of each WBS element: what is granted, where it comes from, when it is spent. */
export function BudgetsDialog({ schedule }: { schedule: Schedule }) {
  const { wbs, projectCode } = schedule;
  // The id set by openBudgetsDialog is read only when the dialog mounts; from then on the picker
  // decides.
  const [chosen, setChosen] = useState(budgetsWbsId);
  const isSeveral = isMultiProject(schedule);
  // With several projects open the null code leaves out the choice of a whole project. The chosen
  // id is a dependency because the list is cut off at a maximum and must still contain the one
  // that is shown.
  const choices = useMemo(
    () => ownerChoices(wbs, isSeveral ? null : projectCode, chosen),
    [wbs, projectCode, isSeveral, chosen],
  );
  // An element that has gone from the schedule falls back to another owner here, while the chosen
  // id stays as it was. Hence the picker shows the owner's id, not the chosen one. The pages are
  // keyed by the owner too, so a selection made in one owner's grid does not carry over to the
  // next.
  const owner = budgetOwner(schedule, chosen);
  const page = { schedule, owner };
  return (
    <P6DialogFrame title="Budgets" wide>
      <div className="budget-owner">
        <Field label="WBS element">
          <Select
            isOneOfMany
            value={owner.id ?? ''}
            options={choices}
            onChange={(wbsId) => setChosen(wbsId === '' ? null : wbsId)}
          />
        </Field>
        <span>Responsible manager: {obsPath(schedule, responsibleObs(schedule, owner.id)) || '–'}</span>
      </div>
      {isSeveral && (
        <p className="muted">
          Budget changes, funding and spending plans stay with the single projects. Open one alone to see and edit them.
        </p>
      )}
      <DetailTabs
        drawsOnlyCurrent
        tabs={[
          ['Summary', <BudgetSummary key={owner.id} {...page} />],
          ['Budget Log', <BudgetLog key={owner.id} {...page} />],
          ['Funding', <Funding key={owner.id} {...page} />],
          ['Spending Plan', <SpendingPlan key={owner.id} {...page} />],
        ]}
      />
    </P6DialogFrame>
  );
}
