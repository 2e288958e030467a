import { Link, Unlink } from 'lucide-react';
import { type Command, hasProject } from '../command';
import { hasTask } from './selected-tasks';

export const linkSelection: Command = {
  label: 'Link Tasks',
  icon: Link,
  keys: ['Ctrl+F2'],
  enabled: hasProject,
  action: 'Link tasks',
  run: () => {},
};

export const unlinkSelection: Command = {
  label: 'Unlink Tasks',
  icon: Unlink,
  keys: ['Ctrl+Shift+F2'],
  enabled: hasTask,
  action: 'Unlink tasks',
  run: () => {},
};
