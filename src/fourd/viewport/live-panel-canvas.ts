/** How wide the live panel is painted, whatever number of pixels its canvas has for that. */
export const livePanelWidth = 320;

/** The canvas of the live panel while it shows, for the recorder of the 4D video. */
export const livePanelCanvas: {
  canvas: HTMLCanvasElement | null;
  /** Brings it up to date at once, for whoever is about to read it. */
  paintNow: (() => void) | null;
} = { canvas: null, paintNow: null };
