/** To be built. */
export function WbsWindow() {
  return null;
}
