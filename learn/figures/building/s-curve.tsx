export function SCurve() {
  return null;
}
