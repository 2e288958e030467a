import { CircleHelp } from 'lucide-react';
import { overlayStore } from '../state/overlay-store';
import type { Command } from './command';

/** Shows the help; its key also takes it away. */
export const help: Command = {
  label: 'Getting Started',
  icon: CircleHelp,
  keys: ['?'],
  whileCovered: true,
  action: 'Opening the help',
  run: () => overlayStore.setState(({ isHelpOpen }) => ({ isHelpOpen: !isHelpOpen })),
};
