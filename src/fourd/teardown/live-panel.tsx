/** A small picture of where the project stands at the playback date. */
export function LivePanel() {
  return null;
}
