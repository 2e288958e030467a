import { ArrowLeftRight, Layers, Square } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { TeardownCut } from '../../core/model/records';
import { CommandButton } from '../../panes/command-button';
import { projectStore } from '../../state/project-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { IconButton } from '../../ui/controls/icon-button';
import { Segmented } from '../../ui/controls/segmented';
import { useFocusAfterMouse } from '../../ui/use-focus-after-mouse';
import { useFrameLoop } from '../../ui/use-frame-loop';
import { openPanels } from '../toolbar/open-panels';
import type { ExplodeMode } from '../viewer/explode';
import type { ModelViewer } from '../viewer/model-viewer';
import { recordVideo } from '../viewport/record-video';
import { recorderStore } from '../viewport/recorder-store';
import { type Teardown, teardownStore } from '../viewport/teardown-store';
import { viewerStore } from '../viewport/viewer-store';
import { canTour, endTourWithPlayback, pauseTourByInput, recordTour, startTour, stopTour, tourGuide } from './tour';
import './teardown-panel.css';

/** Takes the model apart, and leads a tour through the work. */
export function TeardownPanel() {
  const hasWork = projectStore.useValue(({ schedule, elements }) => schedule !== null && elements.length > 0);
  return hasWork && <Panel />;
}

const change = (settings: Partial<Teardown>) => teardownStore.setState(settings);

function Panel() {
  const isOpen = teardownStore.useValue((teardown) => teardown.isOpen);
  const focusAfterMouse = useFocusAfterMouse();
  // Whoever comes back to the 3D view finds the model whole.
  useEffect(() => () => change(teardownStore.getInitialState()), []);
  useEffect(endTourWithPlayback, []);
  useEffect(
    () => projectStore.subscribe(({ modelShapes }, before) => modelShapes !== before.modelShapes && showWholeSoon()),
    [],
  );
  const controls = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (isOpen) makeRoom(controls.current);
  }, [isOpen]);
  const toggle = () => {
    if (makeRoom(controls.current)) return;
    change({ isOpen: !isOpen });
    showWholeSoon();
  };
  return (
    <section className="teardown" aria-label="Teardown" {...focusAfterMouse}>
      <div className="view-bar">
        <button
          type="button"
          className="tb"
          aria-expanded={isOpen}
          title="Teardown: explode, cut, focus on the work under way, live panel and tour"
          onClick={toggle}
        >
          <Layers size={14} aria-hidden />
          Teardown
        </button>
      </div>
      {isOpen && (
        <div ref={controls} className="view-panel">
          <ExplodeRow />
          <CutRow />
          <FocusRow />
          <TourRow />
        </div>
      )}
    </section>
  );
}

/** In a narrow view, a panel at the other side may have taken the room of the controls. Tells whether they have it back. */
function makeRoom(controls: HTMLElement | null): boolean {
  if (!controls || controls.checkVisibility()) return false;
  openPanels.setState({ panel: null });
  return true;
}

const explodeModes: readonly Choice<ExplodeMode>[] = [
  ['storeys', 'By storey'],
  ['radial', 'From centre'],
];

function ExplodeRow() {
  const explode = teardownStore.useValue((teardown) => teardown.explode);
  const explodeBy = teardownStore.useValue((teardown) => teardown.explodeBy);
  const pull = (settings: Partial<Teardown>) => {
    change(settings);
    showWholeSoon();
  };
  return (
    <div className="teardown-row" title="Pull the model apart by storey, or from the centre">
      <span>Explode</span>
      <input
        type="range"
        aria-label="Explode"
        min={0}
        max={1}
        step={0.01}
        value={explode}
        onChange={({ target }) => pull({ explode: target.valueAsNumber })}
      />
      <Select
        label="Explode by"
        value={explodeBy}
        options={explodeModes}
        onChange={(mode) => pull({ explodeBy: mode })}
      />
    </div>
  );
}

const cutAxes: readonly Choice<TeardownCut['axis']>[] = [
  ['x', 'X'],
  ['y', 'Plan'],
  ['z', 'Z'],
];

function CutRow() {
  const cut = teardownStore.useValue((teardown) => teardown.cut);
  const cutAcross = (axis: TeardownCut['axis'] | null) => {
    change({ cut: axis === null || axis === cut?.axis ? null : { pos: 0.5, flip: false, ...cut, axis } });
  };
  return (
    <div className="teardown-row" title="Section cut through the model">
      <span>Cut</span>
      <Segmented<TeardownCut['axis'] | null>
        label="Cut"
        value={cut?.axis ?? null}
        options={cutAxes}
        onChange={cutAcross}
      />
      {cut && (
        <>
          <input
            type="range"
            aria-label="Cut position"
            min={0}
            max={1}
            step={0.005}
            value={cut.pos}
            onChange={({ target }) => change({ cut: { ...cut, pos: target.valueAsNumber } })}
          />
          <IconButton
            icon={ArrowLeftRight}
            title="Keep the other side"
            pressed={cut.flip}
            onClick={() => change({ cut: { ...cut, flip: !cut.flip } })}
          />
        </>
      )}
    </div>
  );
}

function FocusRow() {
  const focus = teardownStore.useValue((teardown) => teardown.focus);
  return (
    <label className="choice" title="The elements of the activities under way in red; the rest ghosted">
      <input type="checkbox" checked={focus} onChange={({ target }) => change({ focus: target.checked })} /> Work under
      way
    </label>
  );
}

function TourRow() {
  const tour = teardownStore.useValue((teardown) => teardown.tour);
  const isRecording = recorderStore.useValue(({ recording }) => recording !== null);
  const viewer = viewerStore.useValue((state) => state.viewer);
  const isPossible = projectStore.useValue(canTour);
  const isOff = tour === 'off';
  useEffect(() => (viewer && !isOff ? pauseTourByInput(viewer.canvas) : undefined), [viewer, isOff]);
  return (
    <div className="teardown-row">
      {viewer && tour === 'on' && <Guide viewer={viewer} />}
      <button
        type="button"
        className="tb framed"
        title="Plays the schedule and frames each new piece of work. Any click, drag or key gives you control; after 25 s it carries on."
        aria-disabled={!isPossible}
        onClick={isOff ? startTour : stopTour}
      >
        {isOff ? 'Start tour' : 'Stop tour'}
      </button>
      <CommandButton
        command={isRecording ? { ...recordVideo, icon: Square } : recordTour}
        title="Record the tour with the live panel as a video"
        look={isRecording ? 'danger' : 'framed'}
      >
        {isRecording ? 'Stop' : recordTour.label}
      </CommandButton>
    </div>
  );
}

/** Leads the camera for as long as it is shown, beginning with a flight. */
function Guide({ viewer }: { viewer: ModelViewer }) {
  const [lead] = useState(() => tourGuide(viewer));
  useFrameLoop(true, lead);
  return null;
}

let flight: ReturnType<typeof setTimeout> | undefined;

/** Flies to where the whole model can be seen, once the hand has rested for a moment. */
function showWholeSoon(): void {
  clearTimeout(flight);
  flight = setTimeout(() => {
    if (teardownStore.getState().isOpen) viewerStore.getState().viewer?.flyTo(null, 700);
  }, 350);
}
