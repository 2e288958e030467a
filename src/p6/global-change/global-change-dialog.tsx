/** To be built. */
export function GlobalChangeDialog() {
  return null;
}
