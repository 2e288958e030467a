import type { ProjectListEntry } from '../../interchange/team/project-list';
import type { Choice } from '../../ui/controls/choices';

/** The stored projects to choose from, after the words for the open one. */
export function projectChoices(
  projects: readonly ProjectListEntry[],
  openProject: string,
  chosenId: string | null,
  nameOfUnlisted = 'A project that is not listed',
): Choice<string>[] {
  const listed = projects.map(({ id, code, name }): Choice<string> => [id, `${code} – ${name}`]);
  // It may have been deleted, or the list may still be on its way.
  const isUnlisted = chosenId !== null && !projects.some(({ id }) => id === chosenId);
  return [['', openProject], ...listed, ...(isUnlisted ? [[chosenId, nameOfUnlisted] as const] : [])];
}
