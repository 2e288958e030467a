import type { Time } from '../basics/time';

export const sectionAxisLabels = { x: 'X', y: 'Height', z: 'Z' } as const;

export const exportResolutions = [
  { width: 1280, height: 720, label: '1280 × 720 (HD)' },
  { width: 1920, height: 1080, label: '1920 × 1080 (Full HD)' },
  { width: 2560, height: 1440, label: '2560 × 1440' },
  { width: 3840, height: 2160, label: '3840 × 2160 (4K)' },
] as const;

/** The guided tour pauses this long after the user's own input, and repeats its camera flight at this interval. */
export const tourPauseMs = 25_000;
export const tourHopMs = 7_000;

/** The canvas of the live panel while it shows, for the recorder of the 4D video. */
export const livePanelCanvas: {
  canvas: HTMLCanvasElement | null;
  /** Brings it up to date at once, for whoever is about to read it. */
  paintNow: (() => void) | null;
} = { canvas: null, paintNow: null };

/** How wide the live panel is painted, whatever number of pixels its canvas has for that. */
export const livePanelWidth = 320;

/** "05 Mar 2026", with the British "Sept" */
export function formatPanelDate(time: Time): string {
  return panelDate.format(time);
}

const panelDate = new Intl.DateTimeFormat('en-GB', {
  day: '2-digit',
  month: 'short',
  year: 'numeric',
  timeZone: 'UTC',
});
