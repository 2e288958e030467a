import { MonitorUp } from 'lucide-react';
import { isNativeShell } from '../platform/device';
import { displaysStore } from '../state/displays-store';
import type { Command } from './command';

/** Offers to open views in windows of their own. A phone shows one window at a time. */
export const openDisplays: Command | null = isNativeShell()
  ? null
  : {
      label: 'Displays: Open a View on Another Monitor…',
      icon: MonitorUp,
      action: 'Opening the displays',
      run: () => displaysStore.getState().show(true),
    };
