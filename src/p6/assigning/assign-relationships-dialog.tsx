/** To be built. */
export function AssignPredecessorsDialog() {
  return null;
}

/** To be built. */
export function AssignSuccessorsDialog() {
  return null;
}
