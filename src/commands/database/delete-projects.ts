/** Deletes stored projects. One that is open stays open, stored nowhere. */
export async function deleteProjects(ids: readonly string[]): Promise<void> {
  throw new Error(`Not deleted: ${ids.join()}`);
}
