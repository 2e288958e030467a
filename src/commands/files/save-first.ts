import { isDisplayWindow } from '../../platform/address';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { storedCopy } from '../../state/stored-copy';
import { unsavedWork } from '../../state/unsaved-work';
import { askToConfirm, askToSave } from '../../ui/dialogs/questions';
import { isEachToItsOwn, savesEnded } from './pending-saves';
import { saveProjectToBackend } from './save-to-backend';

/**
 * Offers to save the open project before something is made of stored projects, if it is one of them and has edits that are
 * not stored. The thing is named as in "The reflection". False when the user calls it off; a save that fails ends it too.
 */
export async function maySaveFirst(ids: readonly string[] | 'all', thing: string): Promise<boolean> {
  const { backend } = configStore.getState();
  const { session, schedule, ...project } = projectStore.getState();
  const copies = [project, ...(schedule?.projects ?? [])].flatMap((stored) => storedCopy(stored, backend) ?? []);
  const concerned = copies.filter(({ id }) => ids === 'all' || ids.includes(id));
  if (concerned.length === 0) return true;
  const code = schedule?.projectCode || 'the open project';
  const madeOf = `${thing} is made of what is stored`;
  // Only the main window knows what is saved.
  if (isDisplayWindow()) return askToConfirm(`Is ${code} saved in the main window?\n\n${madeOf}.`);

  await Promise.all(concerned.map(({ id }) => savesEnded(backend, id)));
  const now = projectStore.getState();
  // No save would store the 4D work on several projects.
  const isStored = unsavedWork(now).every(({ kind }) => kind === '4D work' && isEachToItsOwn(now, backend));
  if (now.session !== session || isStored) return true;
  const answer = await askToSave(`Save the changes to ${code} first?\n\n${madeOf}, which lacks them.`);
  if (answer === 'save') await saveProjectToBackend();
  return answer !== null;
}
