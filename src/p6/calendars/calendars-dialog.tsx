/** To be built. */
export function CalendarsDialog() {
  return null;
}
