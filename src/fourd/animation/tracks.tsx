/*
 * Draws the time ruler, one track of keys per channel and the line of the play head, all on one
 * scale from 0 to the duration. A pointer place becomes a time through timeAt, and a time becomes
 * a place through share, its inverse. Pointer and arrow keys both end in a function that takes a
 * time: showAt for the head, a mover from keyMover for a key. Head and selection live in the
 * editor store, so the parts that show them follow it by themselves.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef } from 'react';
import { clamp, roundTo } from '../../basics/numbers';
import { isKeyAt, keyPressedAt } from '../../core/model/animation';
import type { Animation, Key } from '../../core/model/records';
import { Swatch } from '../../ui/controls/swatch';
import { useDrag } from '../../ui/drag';
import { useSize } from '../../ui/use-size';
import { animationChannelColors, animationChannelLabels, type Channel, channels } from './channels';
import { addKey, isRemoval, keyMover, keyNames, keyTitle, selectKey } from './edit-keyframes';
import { editorStore, showAt } from './editor-store';

/** The ruler with the head, and a track with its keys for each channel. */
export function Tracks({ animation, isResting }: { animation: Animation; isResting: boolean }) {
  const { duration } = animation;
  return (
    <div className="anim-tracks painted" inert={isResting}>
      <Ruler duration={duration}>
        <Ticks duration={duration} />
      </Ruler>
      {channels.map((channel) => (
        <Track key={channel} channel={channel} keys={animation[channel]} duration={duration} />
      ))}
      <HeadLine duration={duration} />
    </div>
  );
}

/** Moves the head. The ticks are its children, so that a frame of a preview does not draw them again. */
function Ruler({ duration, children }: { duration: number; children: ReactNode }) {
  // Rounded in the selector, so that a preview changes this value ten times a second at most in
  // normal play, not with every frame.
  const seconds = editorStore.useValue(({ head }) => roundTo(head, 1));
  const startDrag = useDrag();
  const scrub = (press: PointerEvent<HTMLElement>) => {
    if (press.button !== 0) return;
    // Kept now, because React clears currentTarget once the handler has returned, and the drag
    // needs the element later.
    const ruler = press.currentTarget;
    const show = ({ x }: { x: number }) => showAt(timeAt(ruler, x, duration));
    // Shown at once, so that a press without any movement also sets the head.
    show({ x: press.clientX });
    // Cancelling does nothing: the head stays where the drag has brought it.
    startDrag(press, { cursor: 'ew-resize', onMove: show, onCancel: () => {} });
  };
  return (
    <div
      className="anim-ruler"
      role="slider"
      aria-label="Play head"
      aria-valuemin={0}
      aria-valuemax={duration}
      aria-valuenow={seconds}
      aria-valuetext={`${seconds} s`}
      tabIndex={0}
      onPointerDown={scrub}
      onKeyDown={(event) => moveByKey(event, editorStore.getState().head, duration, showAt)}
    >
      {children}
    </div>
  );
}

/** The room that the longest label needs, in pixels. */
const labelWidth = 32;

/** Every tick has its label as far as there is room. */
function Ticks({ duration }: { duration: number }) {
  const scale = useRef<HTMLDivElement>(null);
  const { width } = useSize(scale, { width: 0, height: 0 });
  const step = duration > 60 ? 10 : 5;
  // From 0 to the last full step within the duration: 12 s with a step of 5 gives 0, 5 and 10.
  const ticks = Array.from({ length: Math.floor(duration / step) + 1 }, (_, place) => place * step);
  // A label stands at every so many ticks that it has its room. For 60 s on 300 px with a step of
  // 5, 32 * 60 / (300 * 5) is 1.28, rounded up to 2, so every 10 s. Before the width is measured
  // it is 0, the result is Infinity, and only the tick at 0 has a label.
  const labelled = step * Math.max(1, Math.ceil((labelWidth * duration) / (width * step)));
  return (
    <div ref={scale} className="anim-ticks" aria-hidden>
      {ticks.map((t) => (
        <span key={t} style={{ left: share(t, duration) }}>
          {t % labelled === 0 && `${t}s`}
        </span>
      ))}
    </div>
  );
}

function HeadLine({ duration }: { duration: number }) {
  const left = editorStore.useValue(({ head }) => share(head, duration));
  return (
    <div className="anim-head-line">
      <div style={{ left }} />
    </div>
  );
}

interface TrackProps {
  channel: Channel;
  keys: readonly Key[];
  duration: number;
}

function Track({ channel, keys, duration }: TrackProps) {
  const selected = editorStore.useValue((state) => state.selected);
  const startDrag = useDrag();
  const label = animationChannelLabels[channel];
  const press = (event: PointerEvent<HTMLElement>) => {
    if (event.button !== 0) return;
    const track = event.currentTarget;
    const t = timeAt(track, event.clientX, duration);
    const key = keyPressedAt(keys, t, duration);
    // A press on an empty place adds a key there and starts no drag.
    if (!key) return addKey(channel, t);
    selectKey(channel, key);
    // One mover serves the whole drag, and the key is the one found at the press. So its time is
    // still the old one when a cancelled drag moves it back.
    const move = keyMover(channel, key);
    startDrag(event, {
      cursor: 'ew-resize',
      onMove: ({ x }) => move(timeAt(track, x, duration)),
      onCancel: () => move(key.t),
    });
  };
  return (
    <>
      <span className="anim-label">
        <Swatch color={animationChannelColors[channel]} />
        {label}
      </span>
      <div
        className="anim-track"
        title={`Click to add a ${label.toLowerCase()} key from the current view; drag a key to move it`}
        onPointerDown={press}
      >
        {keys.map((key) => (
          <button
            key={keyNames.keyOf(key)}
            type="button"
            aria-label={keyTitle(channel, key.t)}
            aria-pressed={selected?.channel === channel && isKeyAt(key, selected.t)}
            style={{ left: share(key.t, duration), backgroundColor: animationChannelColors[channel] }}
            // The track answers the pointer.
            onClick={({ detail }) => detail === 0 && selectKey(channel, key)}
            onKeyDown={(event) => {
              // The editor then removes it.
              if (isRemoval(event)) editorStore.setState({ selected: { channel, t: key.t } });
              else moveByKey(event, key.t, duration, keyMover(channel, key));
            }}
          />
        ))}
      </div>
    </>
  );
}

/**
 * The infinite steps reach the ends because moveByKey clamps the result to the duration.
 */
const steps = new Map([
  ['ArrowLeft', -0.1],
  ['ArrowRight', 0.1],
  ['Home', -Infinity],
  ['End', Infinity],
]);

/** Moves something along the ruler by a tenth of a second, by a whole one with Shift, or to either end. */
function moveByKey(event: KeyboardEvent, from: number, duration: number, move: (t: number) => void): void {
  const step = steps.get(event.key);
  // No entry is 0, so this only drops keys without a step, and combinations that may mean
  // something else.
  if (!step || event.ctrlKey || event.altKey || event.metaKey) return;
  event.preventDefault();
  // Rounded first, then clamped: 3.27 goes on to 3.4, but with a duration of 7.25 the last step
  // ends at 7.25 and not at 7.3.
  move(clamp(roundTo(from + step * (event.shiftKey ? 10 : 1), 1), 0, duration));
}

/** The time at a place in the window. All tracks lie below the ruler and are as wide. */
function timeAt(track: HTMLElement, x: number, duration: number): number {
  // Measured at every call, so that a track that moves or changes its width during a drag still
  // gives the right time.
  const { left, width } = track.getBoundingClientRect();
  // Places beside the track count as its ends. On a track from 100 to 500 px with 20 s, an x of
  // 200 is a quarter, thus 5 s.
  return clamp((x - left) / width, 0, 1) * duration;
}

const share = (t: number, duration: number) => `${(t / duration) * 100}%`;
