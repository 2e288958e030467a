/*
 * Offers a command that opens the lesson catalog, reading the training store on each run.
 */
import { GraduationCap } from 'lucide-react';
import { useTraining } from '../state/training-store';
import type { Command } from './command';

export const openTraining: Command = {
  label: 'Training Mode…',
  icon: GraduationCap,
  action: 'Opening the lessons',
  run: () => useTraining.getState().openCatalog(),
};
