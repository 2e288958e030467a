import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { storedCopy } from '../../state/stored-copy';
import { hasUnsavedWork } from '../../state/unsaved-work';
import { askToSave } from '../../ui/dialogs/questions';
import { isBeingSaved } from './pending-saves';
import { saveProjectToBackend } from './save-to-backend';

/**
 * Offers to save the open project before something is made of stored projects, if it is one of them and has edits that are
 * not stored. The thing is named as in "The reflection". False when the user calls it off; a save that fails ends it too.
 */
export async function maySaveFirst(ids: readonly string[], thing: string): Promise<boolean> {
  const project = projectStore.getState();
  const { backend } = configStore.getState();
  const copies = [project, ...(project.schedule?.projects ?? [])].map((stored) => storedCopy(stored, backend));
  const isConcerned = copies.some((copy) => copy !== null && ids.includes(copy.id));
  if (!isConcerned || !hasUnsavedWork(project) || isBeingSaved(project)) return true;
  const question = `Save the changes to ${project.schedule?.projectCode || 'the open project'} first?`;
  const answer = await askToSave(`${question}\n\n${thing} is made of what is stored, which lacks them.`);
  if (answer === 'save') await saveProjectToBackend();
  return answer !== null;
}
