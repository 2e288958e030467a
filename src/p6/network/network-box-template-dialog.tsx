/** To be built. */
export function NetworkBoxTemplateDialog() {
  return null;
}
