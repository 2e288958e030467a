/** Stores a working copy of a stored project, and tells what it is for. */
export async function createReflection(id: string): Promise<string> {
  throw new Error(`Not copied: ${id}`);
}

/** Brings what was changed in the open reflection back into its source, and tells what that was; empty when the user says no. */
export async function mergeOpenReflection(): Promise<string> {
  throw new Error('Open a reflection first.');
}
