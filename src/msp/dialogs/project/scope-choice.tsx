import type { PlanScope } from '../../../commands/tasks/project/baseline-plans';
import { projectStore } from '../../../state/project-store';
import { RadioGroup } from '../../../ui/controls/choices';

interface ScopeChoiceProps {
  value: PlanScope;
  onChange: (scope: PlanScope) => void;
}

/** Whether a dialog is about the entire project or about the selected tasks, as long as there are any. */
export function ScopeChoice(props: ScopeChoiceProps) {
  const hasTasks = projectStore.useValue(
    ({ selectedActivity, selectedActivities }) => selectedActivity !== null || selectedActivities.size > 0,
  );
  return <RadioGroup label="For:" options={scopes} isOff={(scope) => scope === 'selected' && !hasTasks} {...props} />;
}

const scopes = [
  ['project', 'Entire project'],
  ['selected', 'Selected tasks'],
] as const;
