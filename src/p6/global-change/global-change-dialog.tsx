import { useState } from 'react';
import { counted } from '../../basics/texts';
import { movedStarts } from '../../commands/activities/moved-starts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import {
  applyGlobalChangeInSteps,
  type GlobalChangeResult,
  type GlobalChangeSpec,
  hasReadableCondition,
} from '../../core/fields/global-change';
import type { Schedule } from '../../core/schedule/schedule';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder, visibleRows } from '../../state/table-rows';
import { showInDialog } from '../../ui/dialogs/dialog';
import { showing, useAction } from '../../ui/use-action';
import { ChangeReport } from './change-report';
import { type ChangeScope, RuleEditor } from './rule-editor';

const firstSpec: GlobalChangeSpec = {
  id: 'gc',
  name: 'Global Change',
  when: { id: 'w', name: '', match: 'all', rules: [] },
  // biome-ignore lint/suspicious/noThenProperty: a list of changes is never awaited
  then: [{ field: 'od', op: 'add', value: '1' }],
  else: [],
};

/** What a rule comes to, and the project that it was worked out for. */
interface Report {
  project: Schedule;
  result: GlobalChangeResult;
  /** What it does to starts. */
  moved: string;
}

/** Changes many activities by a rule, once the planner has seen what that comes to. */
export function GlobalChangeDialog({ schedule }: { schedule: Schedule }) {
  const [spec, setSpec] = useState(firstSpec);
  const [scope, setScope] = useState<ChangeScope>('shown');
  const [report, setReport] = useState<Report | null>(null);
  const reporting = useAction();

  const makeReport = () =>
    reporting.run(async ({ say, isLatest }) => {
      const project = projectStore.getState().schedule!;
      // A column may have gone since the rule was written.
      if (!hasReadableCondition(project, spec)) return setReport(null);
      const steps = applyGlobalChangeInSteps(project, spec, activitiesIn(scope));
      const result = await showing(say, 'Working out the changes…', steps);
      if (isLatest()) setReport({ project, result, moved: movedStarts(project, result.schedule) });
    });
  const commitReport = async ({ project, result, moved }: Report) => {
    if (projectStore.getState().schedule !== project) {
      await makeReport();
      showInDialog('The project has been changed meanwhile. These are the changes as they would be now.');
      return;
    }
    const count = result.changes.length;
    if (!commitSchedule(() => result.schedule, `Global Change (${count})`)) return;
    const outcome = `Global Change applied: ${counted(count, 'value')} changed.`;
    setStatusText(`${outcome} ${moved && `${moved} `}Press F9 to reschedule.`);
    closeP6Dialog();
  };

  if (report) {
    return (
      <ChangeReport
        result={report.result}
        moved={report.moved}
        onCommit={() => void commitReport(report)}
        onCancel={() => setReport(null)}
      />
    );
  }
  const change = <Value,>(set: (value: Value) => void) => {
    return (value: Value) => {
      // A report that is still being made would be that of the rule before.
      if (reporting.busy) reporting.forget();
      set(value);
    };
  };
  return (
    <RuleEditor
      schedule={schedule}
      spec={spec}
      onSpec={change(setSpec)}
      scope={scope}
      onScope={change(setScope)}
      reporting={reporting}
      onRun={() => void makeReport()}
    />
  );
}

/** None for all activities. */
function activitiesIn(scope: ChangeScope): string[] | undefined {
  if (scope === 'all') return undefined;
  return scope === 'selected' ? selectedInTableOrder() : visibleRows();
}
