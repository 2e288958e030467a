/** To be built. */
export function ResourceCurvesDialog() {
  return null;
}
