/** To be built. */
export function ResourceUsageSpreadsheet() {
  return null;
}

/** To be built. */
export function ActivityUsageSpreadsheet() {
  return null;
}
