import { fileURLToPath } from 'node:url';
import { normalizePath } from 'vite';

interface Build {
  getModuleInfo(id: string): { importedIds: readonly string[] } | null;
}

const courseFolder = normalizePath(fileURLToPath(new URL('../learn/', import.meta.url)));
const reached = new Set<string>();

/** Whether a module belongs to the page of the course alone. */
export function isOfCourse(id: string): boolean {
  return id.startsWith(courseFolder);
}

/** Names the file for what the page of the course loads; null for all that only the application uses. */
export function courseShare(id: string, build: Build): string | null {
  if (reached.size === 0) reach(`${courseFolder}main.tsx`, build);
  return reached.has(id) ? 'common' : null;
}

function reach(id: string, build: Build): void {
  if (reached.has(id)) return;
  reached.add(id);
  for (const imported of build.getModuleInfo(id)?.importedIds ?? []) reach(imported, build);
}
