/** Cuts the model open with planes and a box. */
export function SectionsPanel() {
  return null;
}
