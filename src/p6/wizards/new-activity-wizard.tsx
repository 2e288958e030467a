/** To be built. */
export function NewActivityWizard() {
  return null;
}
