/** To be built. */
export function AssignResourcesDialog() {
  return null;
}
