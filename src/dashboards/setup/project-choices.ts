import type { ProjectListEntry } from '../../interchange/team/project-list';
import type { Choice } from '../../ui/controls/choices';

const unlisted = 'A project that is not listed';

const labelOf = ({ code, name }: ProjectListEntry) => `${code} – ${name}`;

/** A stored project as the choices name it. */
export function projectLabel(projects: readonly ProjectListEntry[], id: string): string {
  const project = projects.find((one) => one.id === id);
  return project ? labelOf(project) : unlisted;
}

/** The stored projects to choose from, after the words for the open one. */
export function projectChoices(
  projects: readonly ProjectListEntry[],
  openProject: string,
  chosenId: string | null,
  nameOfUnlisted = unlisted,
): Choice<string>[] {
  const listed = projects.map((project): Choice<string> => [project.id, labelOf(project)]);
  // It may have been deleted, or the list may still be on its way.
  const isUnlisted = chosenId !== null && !projects.some(({ id }) => id === chosenId);
  return [['', openProject], ...listed, ...(isUnlisted ? [[chosenId, nameOfUnlisted] as const] : [])];
}
