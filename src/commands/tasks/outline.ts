import { IndentDecrease, IndentIncrease, ListTree } from 'lucide-react';
import { type Command, hasProject } from '../command';

export const indentSelection: Command = {
  label: 'Indent Task',
  icon: IndentIncrease,
  keys: ['Alt+Shift+→'],
  enabled: hasProject,
  action: 'Indent',
  run: () => {},
};

export const outdentSelection: Command = {
  label: 'Outdent Task',
  icon: IndentDecrease,
  keys: ['Alt+Shift+←'],
  enabled: hasProject,
  action: 'Outdent',
  run: () => {},
};

/** Puts the selected rows under a new summary task. */
export const insertSummaryForSelection: Command = {
  label: 'Insert Summary Task',
  icon: ListTree,
  enabled: hasProject,
  action: 'Insert summary task',
  run: () => {},
};
