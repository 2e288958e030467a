/** To be built. */
export function ResourcesWindow() {
  return null;
}
