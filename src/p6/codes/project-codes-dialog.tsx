/** To be built. */
export function ProjectCodesDialog() {
  return null;
}
