import { useEffect, useRef, useState } from 'react';
import { sameJson } from '../../basics/unchanged';
import { type LivePanelRecord, livePanelReader } from '../../core/model/playback/live-panel';
import { projectStore } from '../../state/project-store';
import { subscribeToAll } from '../../ui/create-store';
import { drawnFontLoaded } from '../../ui/drawn-fonts';
import { livePanelCanvas } from '../viewport/live-panel-canvas';
import { recorderStore } from '../viewport/recorder-store';
import { teardownStore } from '../viewport/teardown-store';
import { viewerStore } from '../viewport/viewer-store';
import { keepModelBeside } from './free-parts';
import { describeLivePanel, drawLivePanel } from './live-panel-drawing';
import './live-panel.css';

/** How often the text that stands for the picture may change, for those who have it read out. */
const textIntervalMs = 1000;

/**
 * A small picture of where the project stands at the playback date, while the teardown panel is open. It lies in the
 * corner of the view where a film has it too.
 */
export function LivePanel() {
  const hasModel = projectStore.useValue(({ schedule, elements }) => schedule !== null && elements.length > 0);
  const isOpen = teardownStore.useValue((state) => state.isOpen);
  return isOpen && hasModel && <Picture />;
}

function Picture() {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [hasFonts, setHasFonts] = useState(false);
  useEffect(() => {
    void Promise.all([drawnFontLoaded('Inter'), drawnFontLoaded('Montserrat')]).then(() => setHasFonts(true));
  }, []);
  useEffect(() => (hasFonts ? keepPainted(canvas.current!) : undefined), [hasFonts]);
  const viewer = viewerStore.useValue((state) => state.viewer);
  useEffect(() => (viewer ? keepModelBeside(canvas.current!, viewer) : undefined), [viewer]);
  return (
    <div className="live-panel">
      <canvas ref={canvas} role="img" aria-label="Live panel" hidden />
    </div>
  );
}

/** Paints past React, since the date changes with every frame: at most once a frame, and only what is new. */
function keepPainted(canvas: HTMLCanvasElement): () => void {
  const livePanelAt = livePanelReader();
  let painted: { panel: LivePanelRecord | null; ratio: number } | null = null;
  let frame = 0;
  let textTimer = 0;
  const paint = () => {
    cancelAnimationFrame(frame);
    frame = 0;
    const { schedule, links, time, sim } = projectStore.getState();
    const { tour } = teardownStore.getState();
    const panel = schedule && livePanelAt(schedule, links, time, sim.dateSource, tour);
    // A film shows it larger than the view does.
    const ratio = recorderStore.getState().recording ? 2 : Math.min(2, devicePixelRatio || 1);
    const next = { panel, ratio };
    if (sameJson(next, painted)) return;
    painted = next;
    canvas.hidden = panel === null;
    livePanelCanvas.canvas = panel && canvas;
    if (!panel) return;
    drawLivePanel(canvas, panel, ratio);
    textTimer ||= window.setTimeout(describe, textIntervalMs);
  };
  const describe = () => {
    textTimer = 0;
    if (painted?.panel) canvas.ariaLabel = describeLivePanel(painted.panel);
  };
  const paintSoon = () => {
    frame ||= requestAnimationFrame(paint);
  };
  const stopWatching = subscribeToAll(projectStore, teardownStore, recorderStore)(paintSoon);
  livePanelCanvas.paintNow = paint;
  paint();
  return () => {
    stopWatching();
    cancelAnimationFrame(frame);
    clearTimeout(textTimer);
    Object.assign(livePanelCanvas, { canvas: null, paintNow: null });
  };
}
