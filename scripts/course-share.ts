import { fileURLToPath } from 'node:url';

interface Build {
  getModuleInfo(id: string): { importedIds: readonly string[] } | null;
}

const courseEntry = fileURLToPath(new URL('../learn/main.tsx', import.meta.url));
const reached = new Set<string>();

/** Names the file for what the page of the course loads; null for all that only the application uses. */
export function courseShare(id: string, build: Build): string | null {
  if (reached.size === 0) reach(courseEntry, build);
  return reached.has(id) ? 'common' : null;
}

function reach(id: string, build: Build): void {
  if (reached.has(id)) return;
  reached.add(id);
  for (const imported of build.getModuleInfo(id)?.importedIds ?? []) reach(imported, build);
}
