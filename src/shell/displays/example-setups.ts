/*
 * Supplies ready-made setups with sizes but no positions, which the setup table lists after the
 * saved ones and recognises by object identity, so they must not be copied on the way there.
 */
import type { DisplaySetup } from '../../state/displays-store';

/**
 * With both null, openDisplayWindow leaves out left and top, so the browser chooses the place.
 */
const anywhere = { x: null, y: null };

/** Setups to begin with. */
export const exampleDisplaySetups: readonly DisplaySetup[] = [
  {
    name: 'Two monitors: Gantt + details',
    windows: [
      { view: 'gantt', ...anywhere, w: 1400, h: 900 },
      { view: 'details', ...anywhere, w: 900, h: 700 },
    ],
  },
  {
    name: 'Progress update: sheet + Gantt',
    windows: [
      { view: 'progress', ...anywhere, w: 1200, h: 900 },
      { view: 'gantt', ...anywhere, w: 1400, h: 900 },
    ],
  },
  {
    name: 'Three monitors: table, Gantt, dashboard',
    windows: [
      { view: 'table', ...anywhere, w: 1100, h: 900 },
      { view: 'gantt', ...anywhere, w: 1400, h: 900 },
      { view: 'dashboard', ...anywhere, w: 1400, h: 900 },
    ],
  },
];
