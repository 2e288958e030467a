import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js';

const turnAngle = Math.PI / 24;
const panPixels = 40;
const zoomFactor = 0.85;

/** To the right and downwards. They are letters because the arrows belong to playback. */
const directions = new Map([
  ['w', [0, -1]],
  ['a', [-1, 0]],
  ['s', [0, 1]],
  ['d', [1, 0]],
]);

/** Does for a key what a short drag in its direction does, with or without Shift, or a turn of the wheel. */
export function moveByKey(controls: OrbitControls, event: KeyboardEvent): void {
  if (event.ctrlKey || event.metaKey || event.altKey) return;
  const direction = directions.get(event.key.toLowerCase());
  if (direction) drag(controls, direction, event.shiftKey);
  else if (event.key === '+' || event.key === '=') controls.dollyIn(zoomFactor);
  else if (event.key === '-') controls.dollyOut(zoomFactor);
  else return;
  event.preventDefault();
}

function drag(controls: OrbitControls, [right, down]: number[], pans: boolean): void {
  if (pans) controls.pan(right * panPixels, down * panPixels);
  else if (right !== 0) controls.rotateLeft(right * turnAngle);
  else controls.rotateUp(down * turnAngle);
}
