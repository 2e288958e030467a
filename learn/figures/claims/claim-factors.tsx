export function ClaimFactors() {
  return null;
}
