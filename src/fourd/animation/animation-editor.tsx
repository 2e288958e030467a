/** The band below the 3D view in which animations are made. */
export function AnimationEditor() {
  return null;
}
