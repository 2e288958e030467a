/** To be built. */
export function TraceLogicPane() {
  return null;
}
