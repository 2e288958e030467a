export function FloatChain() {
  return null;
}
