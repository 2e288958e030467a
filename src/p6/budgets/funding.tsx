/*
 * Shows two grids side by side: the funding sources of the schedule, and the entries that give one
 * owner money from them. An entry refers to its source by id, so the right side looks up names in
 * the list that the left side edits, and a source has to exist before funding can be assigned.
 * Both sides read from the schedule and write through commits.
 */
import { Plus } from 'lucide-react';
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import { belongsTo, wbsBudgetSummary } from '../../core/cost/budget';
import { deleteFundingSource, newFunding, newFundingSource } from '../../core/edits/budgets';
import { addRecord, removeRecord } from '../../core/edits/change-records';
import { byId } from '../../core/schedule/lookups';
import type { FundingEntry, FundingSource } from '../../core/schedule/schedule';
import { fieldColumns } from '../../panes/field-columns';
import { choicesByName } from '../../ui/controls/choice-lists';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { focusToRetype } from '../../ui/focus';
import { useCurrentRecord } from '../../ui/use-current-record';
import { BudgetFigure } from './budget-figure';
import type { BudgetPageProps } from './budget-owner';

/**
 * One shared array stands in for a missing list, so that the reference stays the same from render
 * to render.
 */
const noSources: FundingSource[] = [];

/** Where money comes from, and how much of it one owner has been given. */
export function Funding({ schedule, owner }: BudgetPageProps) {
  return (
    <div className="budget-page halves">
      <FundingSources schedule={schedule} />
      <FundingOfOwner schedule={schedule} owner={owner} />
    </div>
  );
}

/**
 * A source has both an id and a name, so it can be handed to the commit as it is, unlike a funding
 * entry further down.
 */
const { text } = fieldColumns<FundingSource>(
  (source, fields) => commitRecord('fundingSources', source, (edited) => ({ ...edited, ...fields }), 'Funding source'),
  'name',
);

/**
 * Takes no owner, since the sources are common to all owners of the schedule.
 */
function FundingSources({ schedule }: Pick<BudgetPageProps, 'schedule'>) {
  const { current, unnamed, select, selectNew } = useCurrentRecord();
  const add = () => {
    const source = newFundingSource(schedule);
    // Selecting waits for the commit to succeed, because the new id means nothing until the source
    // is in the schedule.
    if (commitSchedule((project) => addRecord(project, 'fundingSources', source), 'Add funding source')) {
      selectNew(source.id);
    }
  };
  const remove = async ({ id, name }: FundingSource) => {
    // The question is asynchronous, and nothing is changed when it is declined. The commit below
    // works on the project it is handed, not on the schedule this render was drawn from.
    if (!(await scheduleIfConfirmed(`Delete ${name} and its funding?`))) return;
    commitSchedule((project) => deleteFundingSource(project, id), 'Delete funding source');
  };
  // The name cell of a source just added takes the focus, ready to be typed over.
  const columns = [text('Name', 'name', undefined, ({ id }) => ({ ref: id === unnamed ? focusToRetype : undefined }))];
  return (
    <section className="budget-part">
      <h3>Funding sources (enterprise)</h3>
      <div className="inline">
        <ToolButton icon={Plus} label="Add source" onClick={add} />
      </div>
      <Grid
        label="Funding sources"
        columns={columns}
        rows={schedule.fundingSources ?? noSources}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === current}
        onSelect={({ id }) => select(id)}
        onRemove={remove}
        removeLabel={({ name }) => `Delete ${name}`}
        isLong
        empty={noneYet('sources', 'Add those that pay for projects, such as a loan or a grant.')}
      />
    </section>
  );
}

function FundingOfOwner({ schedule, owner }: BudgetPageProps) {
  const { fundingSources = noSources } = schedule;
  // The current budget is the divisor of the fund share below; the unfunded amount goes beside the
  // button.
  const { current, unfunded } = wbsBudgetSummary(schedule, owner.id);
  const entries = (schedule.funding ?? []).filter((entry) => belongsTo(entry, owner.id));
  // An entry whose source cannot be found gets an empty name instead of failing.
  const nameOf = ({ sourceId }: FundingEntry) => byId(fundingSources).get(sourceId)?.name ?? '';
  // Made in the component, not once for the module, because an entry is named after its source and
  // that needs the present list of sources.
  const { amount, choice } = fieldColumns<FundingEntry>((entry, fields) => {
    const { id } = entry;
    commitRecord('funding', { id, name: nameOf(entry) }, (edited) => ({ ...edited, ...fields }), 'Funding');
  }, nameOf);
  // The entry is made from the project inside the commit. Its id is not needed afterwards, as this
  // grid keeps no selection.
  const add = () =>
    commitSchedule((project) => addRecord(project, 'funding', newFunding(project, owner.id)), 'Add funding');
  const columns: GridColumn<FundingEntry>[] = [
    choice('Source', 'sourceId', choicesByName(fundingSources), undefined, { isOneOfMany: true }),
    amount('Amount', 'amount', 120, { placeholder: '0' }),
    {
      head: 'Fund share',
      width: 94,
      align: 'right',
      // The share is of the current budget: 250 of 1000 gives 25%, and 1 of 3 is rounded to 33%. A
      // budget of 0 shows a dash, as the division would give Infinity or NaN.
      cell: ({ amount }) => (current === 0 ? '–' : `${Math.round((100 * amount) / current)}%`),
    },
  ];
  // Without a source the button gets no handler, and the empty list asks for a source first.
  return (
    <section className="budget-part">
      <h3>Funding of {owner.label}</h3>
      <div className="inline">
        <ToolButton icon={Plus} label="Assign funding" onClick={fundingSources.length > 0 ? add : undefined} />
        <span>
          Unfunded: <BudgetFigure amount={unfunded} />
        </span>
      </div>
      <Grid
        label="Funding"
        columns={columns}
        rows={entries}
        keyOf={({ id }) => id}
        onRemove={({ id }) => commitSchedule((project) => removeRecord(project, 'funding', id), 'Delete funding')}
        removeLabel="Delete"
        isLong
        empty={
          fundingSources.length === 0
            ? noneYet('funding', 'Add a source first.')
            : noneYet('funding', 'Assign some from a source.')
        }
      />
    </section>
  );
}
