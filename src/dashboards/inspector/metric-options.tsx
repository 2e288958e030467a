/** The options of a choice of metrics, in their groups. */
export function MetricOptionGroups(_props: { accepts?: (id: string) => boolean }) {
  return null;
}
