/*
 * Shows the controls that pull the model apart, cut it, highlight the current work and run the
 * tour. The rows hold no settings themselves: they read them from the teardown store and write
 * them back through one helper, so that other parts of the program can follow the same state.
 * Changes that move the model also ask for a flight to the whole of it, which waits until the
 * changes pause. While a tour is on, a component without any output leads the camera. When the
 * panel goes, the store returns to its initial state.
 */
import { ArrowLeftRight, Layers, Square } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { TeardownCut } from '../../core/model/records';
import { CommandButton } from '../../panes/command-button';
import { projectStore } from '../../state/project-store';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { IconButton } from '../../ui/controls/icon-button';
import { Segmented } from '../../ui/controls/segmented';
import { Slider } from '../../ui/controls/slider';
import { ToolButton } from '../../ui/controls/tool-button';
import { useFocusAfterMouse } from '../../ui/use-focus-after-mouse';
import { useFrameLoop } from '../../ui/use-frame-loop';
import { BarToggle } from '../toolbar/bar-toggle';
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
  // Without a schedule or elements the inner panel unmounts, which also resets the teardown
  // through its clean-up.
  const hasWork = projectStore.useValue(({ schedule, elements }) => schedule !== null && elements.length > 0);
  return hasWork && <Panel />;
}

const change = (settings: Partial<Teardown>) => teardownStore.setState(settings);

function Panel() {
  const isOpen = teardownStore.useValue((teardown) => teardown.isOpen);
  const focusAfterMouse = useFocusAfterMouse();
  // Whoever comes back to the 3D view finds the model whole.
  useEffect(() => () => change(teardownStore.getInitialState()), []);
  // Watches from mounting on; the function that it returns serves as the clean-up.
  useEffect(endTourWithPlayback, []);
  // Compares by identity, so other changes to the project cause no flight.
  useEffect(
    () => projectStore.subscribe(({ modelShapes }, before) => modelShapes !== before.modelShapes && showWholeSoon()),
    [],
  );
  const controls = useRef<HTMLDivElement>(null);
  // A layout effect runs before the browser paints, so opened controls that turn out to be hidden
  // get their room without a flicker.
  useLayoutEffect(() => {
    if (isOpen) makeRoom(controls.current);
  }, [isOpen]);
  const toggle = () => {
    // If the controls are open but hidden by another panel, a click brings them back and must not
    // close them. While closed, the ref is null, makeRoom gives false and the click opens them.
    if (makeRoom(controls.current)) return;
    change({ isOpen: !isOpen });
    // Asked for on closing too, but the flight looks at the state again when it is due and then
    // stays away.
    showWholeSoon();
  };
  return (
    <section className="teardown" aria-label="Teardown" {...focusAfterMouse}>
      <div className="view-bar">
        <BarToggle
          title="Teardown: explode, cut, focus on the work under way, live panel and tour"
          isOn={isOpen}
          onToggle={toggle}
        >
          <Layers size={14} aria-hidden />
          Teardown
        </BarToggle>
      </div>
      {isOpen && (
        <div ref={controls} className="view-panel">
          <ExplodeRow />
          <FocusRow />
          <CutRow />
          <TourRow />
        </div>
      )}
    </section>
  );
}

/** In a narrow view, a panel at the other side may have taken the room of the controls. Tells whether they have it back. */
function makeRoom(controls: HTMLElement | null): boolean {
  // False also when there was nothing to do: the controls are not mounted or can already be seen.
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
  // Dragging the slider comes through here at each step, and each step puts the flight off again,
  // so the camera moves once at the end.
  const pull = (settings: Partial<Teardown>) => {
    change(settings);
    showWholeSoon();
  };
  return (
    <div className="panel-row" title="Pull the model apart by storey, or from the centre">
      <span>Explode</span>
      <Slider label="Explode" value={explode} step={0.01} onChange={(amount) => pull({ explode: amount })} />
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
    // Choosing the current axis again removes the cut. The order of the spread matters: the
    // defaults apply to a first cut, an existing one keeps its place and side, and the new axis
    // wins. A flipped cut across x at 0.3 thus becomes a flipped cut across z at 0.3.
    change({ cut: axis === null || axis === cut?.axis ? null : { pos: 0.5, flip: false, ...cut, axis } });
  };
  return (
    <div className="panel-row" title="Section cut through the model">
      <span>Cut</span>
      <Segmented<TeardownCut['axis'] | null>
        label="Cut"
        value={cut?.axis ?? null}
        options={cutAxes}
        onChange={cutAcross}
      />
      {cut && (
        <>
          <Slider label="Cut position" value={cut.pos} onChange={(pos) => change({ cut: { ...cut, pos } })} />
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
    <CheckBox
      label="Work under way"
      title="The elements of the tasks under way in red; the rest ghosted"
      checked={focus}
      onChange={(focus) => change({ focus })}
    />
  );
}

function TourRow() {
  const tour = teardownStore.useValue((teardown) => teardown.tour);
  const isRecording = recorderStore.useValue(({ recording }) => recording !== null);
  const viewer = viewerStore.useValue((state) => state.viewer);
  const isPossible = projectStore.useValue(canTour);
  const isOff = tour === 'off';
  // Depends on whether the tour is off, not on its exact state, so that the listeners survive the
  // change between on and paused, and input during a pause can still prolong it.
  useEffect(() => (viewer && !isOff ? pauseTourByInput(viewer.canvas) : undefined), [viewer, isOff]);
  return (
    <div className="panel-row">
      {viewer && tour === 'on' && <Guide viewer={viewer} />}
      <ToolButton
        label={isOff ? 'Start tour' : 'Stop tour'}
        title="Plays the schedule and frames each new piece of work. Any click, drag or key gives you control; after 25 s it carries on."
        onClick={isPossible ? (isOff ? startTour : stopTour) : undefined}
      />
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
  // The initialiser runs once per mount, so the guide keeps its count of time across renders. A
  // pause unmounts this component, and a resumed tour gets a new guide, which flies at once.
  const [lead] = useState(() => tourGuide(viewer));
  useFrameLoop(true, lead);
  return null;
}

/**
 * Shared by all callers in the module, so at most one flight is waiting.
 */
let flight: ReturnType<typeof setTimeout> | undefined;

/** Flies to where the whole model can be seen, once the hand has rested for a moment. */
function showWholeSoon(): void {
  clearTimeout(flight);
  // Both stores are read when the time is up, not when the flight was asked for: a panel closed
  // within the 350 ms or a viewer that is gone means no flight.
  flight = setTimeout(() => {
    if (teardownStore.getState().isOpen) viewerStore.getState().viewer?.flyTo(null, 700);
  }, 350);
}
