/** To be built. */
export function NewResourceWizard() {
  return null;
}
