/** To be built. */
export function ResourceShiftsDialog() {
  return null;
}
