/** Saves moments of the 3D view, and shows them again. */
export function ViewpointsPanel() {
  return null;
}
