import type { EpsPath } from '../../core/company/eps-path';

/** Lets the user choose a schedule file and stores its project under a node of the enterprise structure; false when none is chosen. */
export async function importToDatabase(eps: EpsPath): Promise<boolean> {
  throw new Error(`Not imported: ${eps.join()}`);
}
