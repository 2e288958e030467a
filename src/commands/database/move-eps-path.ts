import type { EpsPath } from '../../core/company/eps-path';

/** Puts another path in the place of the first nodes of all paths that begin with them, those of stored projects and of the list. */
export async function moveEpsPath(from: EpsPath, to: EpsPath): Promise<void> {
  throw new Error(`Not moved: ${from.join()} ${to.join()}`);
}
