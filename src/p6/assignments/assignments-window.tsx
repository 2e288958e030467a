/** To be built. */
export function AssignmentsWindow() {
  return null;
}
