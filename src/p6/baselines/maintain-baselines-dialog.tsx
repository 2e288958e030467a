/** To be built. */
export function MaintainBaselinesDialog() {
  return null;
}
