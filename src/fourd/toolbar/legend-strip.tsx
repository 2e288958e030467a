export function LegendStrip() {
  return null;
}
