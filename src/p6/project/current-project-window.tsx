/** To be built. */
export function CurrentProjectWindow() {
  return null;
}
