/** To be built. */
export function ActivityNetworkView() {
  return null;
}
