import { CircleHelp } from 'lucide-react';
import { sendWindowEvent } from '../state/window-events';
import type { Command } from './command';

export const help: Command = {
  label: 'Getting Started',
  icon: CircleHelp,
  keys: ['?'],
  whileCovered: true,
  action: 'Opening the help',
  run: () => sendWindowEvent('vantrel:help', undefined),
};
