export function ConvergingSpi() {
  return null;
}
