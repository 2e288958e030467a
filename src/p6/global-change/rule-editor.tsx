/*
 * Shows a Global Change rule for editing and offers the button that starts its report. The rule
 * and the scope are held by the caller: each edit builds a new spec from the one passed in and
 * hands it up whole, and the next render brings it back down. What is worked out here is the
 * activity counts beside the scopes and whether the rule can run. The way to the report goes
 * through the foot button, then a check of the dates in the dialog, then the caller's run.
 */
import { remembered } from '../../basics/remembered';
import { displaySettings } from '../../core/fields/display';
import { type GlobalChangeSpec, hasReadableCondition } from '../../core/fields/global-change';
import type { TableRow } from '../../core/layouts/activity-bands';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder, useTableRows } from '../../state/table-rows';
import { AddButton } from '../../ui/controls/add-button';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { checkDialogDates } from '../../ui/dialogs/dialog';
import { type Action, ActionMessage } from '../../ui/use-action';
import { FilterRulesEditor } from '../filters/filter-rules-editor';
import { ActionRows } from './action-rows';

/** Which activities a rule runs over. */
export type ChangeScope = 'shown' | 'selected' | 'all';

/**
 * The editor keeps no state of its own, so a caller that ignores onSpec or onScope leaves the
 * fields as they were.
 */
interface RuleEditorProps {
  schedule: Schedule;
  spec: GlobalChangeSpec;
  /**
   * Takes a complete spec, not just the changed fields. The dialog also uses this call, like
   * onScope, to drop a report still being worked out for the earlier rule.
   */
  onSpec: (spec: GlobalChangeSpec) => void;
  scope: ChangeScope;
  onScope: (scope: ChangeScope) => void;
  /** The making of the report, and what starts it. */
  reporting: Action;
  /**
   * Called only once checkDialogDates has agreed, so it need not check the date fields again.
   */
  onRun: () => void;
}

/** The first page of the Global Change dialog: the rule, and the activities that it runs over. */
export function RuleEditor({ schedule, spec, onSpec, scope, onScope, reporting, onRun }: RuleEditorProps) {
  // Both counts serve only the labels under Apply to. The activities themselves are gathered
  // afresh by the dialog when the report is made.
  const shown = countActivities(useTableRows().rows);
  const selected = projectStore.useValue(() => selectedInTableOrder().length);
  const { when, then, else: otherwise = [] } = spec;
  // Replaces top-level fields only. A change inside the conditions must therefore pass a full
  // when, as the callers below do by spreading it, or its id, name and other parts would be lost.
  const change = (fields: Partial<GlobalChangeSpec>) => onSpec({ ...spec, ...fields });
  const hasActions = then.length + otherwise.length > 0;
  const isReadable = hasReadableCondition(schedule, spec);

  // The button needs at least one action under Then or Else, a readable condition and no report in
  // the making. Only the unreadable condition is explained in the tooltip.
  const foot = (
    <>
      <SideAnswers
        label="Change…"
        disabled={!hasActions || !isReadable || reporting.busy}
        title={isReadable ? undefined : 'A condition under If needs a value that can be read.'}
        onClick={() => checkDialogDates() && onRun()}
      />
    </>
  );
  return (
    <P6DialogFrame title="Global Change" wide foot={foot}>
      <div className="inline">
        <b>If</b>
        <Select
          title="How the conditions join"
          value={when.match}
          options={[
            ['all', 'all of the following'],
            ['any', 'any of the following'],
          ]}
          onChange={(match) => change({ when: { ...when, match } })}
        />
        <span>are met</span>
        <small className="muted">(no rows = every activity)</small>
      </div>
      <FilterRulesEditor
        rules={when.rules}
        onChange={(rules) => change({ when: { ...when, rules } })}
        fault="nothing can be changed by this rule"
        empty={noneYet('conditions', 'Every activity is changed. Add a row to choose among them.')}
      />
      <AddButton
        label="Add If row"
        onClick={() => change({ when: { ...when, rules: [...when.rules, { field: 'critical', op: 'isTrue' }] } })}
      />
      <ActionRows
        title="Then"
        actions={then}
        onChange={(then) => change({ then })}
        empty={noneYet('changes', 'Add what changes where the conditions are met.')}
      />
      <ActionRows
        title="Else"
        actions={otherwise}
        onChange={(actions) => change({ else: actions })}
        empty={noneYet('changes', 'Nothing changes elsewhere.')}
      />
      <p className="muted">
        Durations are in {displaySettings.durationUnit === 'h' ? 'hours' : 'days'}; add or subtract days to dates; use
        “=” with a date such as 2026-03-31 or 31-Mar-26. The report shows every change before it is applied.
      </p>
      <div className="inline">
        <span>Apply to</span>
        <Select
          title="Apply to"
          value={scope}
          options={[
            ['shown', `activities shown (${shown})`],
            ['selected', `selected activities (${selected})`],
            ['all', `all activities (${schedule.activities.length})`],
          ]}
          onChange={onScope}
        />
      </div>
      <ActionMessage action={reporting} />
    </P6DialogFrame>
  );
}

/**
 * Counts the rows of kind 'activity' and passes over the others, so one band row followed by two
 * activities gives 2.
 */
const countActivities = remembered((rows: readonly TableRow[]) => {
  let count = 0;
  for (const { kind } of rows) if (kind === 'activity') count++;
  return count;
});
