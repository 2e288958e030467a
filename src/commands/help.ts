import { CircleHelp } from 'lucide-react';
import { helpStore } from '../state/help-store';
import type { Command } from './command';

/** Shows the help; its key also takes it away. */
export const help: Command = {
  label: 'Getting Started',
  icon: CircleHelp,
  keys: ['?'],
  whileCovered: true,
  action: 'Opening the help',
  run: () => helpStore.setState(({ isOpen }) => ({ isOpen: !isOpen })),
};
