export function ThreeQuantities() {
  return null;
}
