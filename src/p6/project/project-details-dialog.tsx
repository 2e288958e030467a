/** To be built. */
export function ProjectDetailsDialog() {
  return null;
}
