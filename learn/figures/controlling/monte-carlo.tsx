export function MonteCarlo() {
  return null;
}
