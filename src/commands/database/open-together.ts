/**
 * Opens several stored projects as one network, in which each is a band; a single one that is left of them opens alone.
 * False when the user keeps what is open.
 */
export async function openProjectsTogether(ids: readonly string[]): Promise<boolean> {
  throw new Error(`Not opened: ${ids.join()}`);
}
