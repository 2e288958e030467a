import { counted, withProgress } from '../../basics/texts';
import { deleteProjects } from '../../commands/database/delete-projects';
import { importToDatabase } from '../../commands/database/import-to-database';
import { openProjectsTogether } from '../../commands/database/open-together';
import { createReflection, mergeOpenReflection } from '../../commands/database/reflections';
import { updateStoredProjects } from '../../commands/database/update-stored-projects';
import { openProjectFromBackend } from '../../commands/files/open-from-backend';
import { saveProjectToBackend } from '../../commands/files/save-to-backend';
import { type EpsPath, epsIds, epsPathOf, parseIdName } from '../../core/company/eps-path';
import { hasEpsNode, type ProjectTreeRow } from '../../core/company/project-tree';
import { defaultPriority } from '../../core/edits/project-details';
import { writeEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { askBeforeLoss, askForText } from '../../ui/dialogs/questions';
import type { Action } from '../../ui/use-action';

export type ProjectCommands = ReturnType<typeof projectCommands>;

/**
 * What the window does with the stored projects of a place. Each command tells its outcome or its failure as the message of
 * the action; after those that may have changed something, however they end, the list is read again.
 */
export function projectCommands(action: Action, place: string, reload: () => void) {
  const run: Action['run'] = (work) =>
    action.run(async (running) => {
      // While it waited for its turn, another place may have come into use, where an id may stand for another project.
      return configStore.getState().backend.place === place ? work(running) : '';
    });
  const change: Action['run'] = (work) => run((running) => work(running).finally(reload));

  return {
    open: (ids: readonly string[]) =>
      run(async ({ say, isLatest }) => {
        say('Opening…');
        const opening = ids.length > 1 ? openProjectsTogether(ids) : openProjectFromBackend(ids[0]);
        const isOpened = await opening.catch((error) => {
          // A colleague may have deleted it.
          reload();
          throw error;
        });
        if (isOpened && isLatest()) p6UiStore.getState().show('activities');
      }),

    save: () =>
      change(async ({ say }) => {
        say('Saving…');
        await saveProjectToBackend();
        return 'Saved to the database.';
      }),

    importInto: (eps: EpsPath) => change(() => importToDatabase(eps)),

    addEps: async (parent: EpsPath, tree: readonly ProjectTreeRow[]) => {
      const place = parent.length > 0 ? ` under ${epsIds(parent).join(' / ')}` : '';
      const hint = 'Type the EPS ID and name, e.g. NEWEPS | New projects';
      const node = (await askForText(`New EPS node${place}.\n${hint}`))?.trim();
      if (!node) return;
      await run(async () => {
        const { id } = parseIdName(node);
        if (id === '') throw new Error('The EPS ID cannot be empty.');
        // It would not be seen: nodes with the same ID are one.
        if (hasEpsNode(tree, [...parent, node])) throw new Error(`EPS ID ${id} is already used here.`);
        await writeEpsList((paths) => [...paths, [...parent, node]]);
      });
    },

    move: (ids: readonly string[], eps: EpsPath) =>
      change(async ({ say }) => {
        const moved = await updateStoredProjects(ids, {
          change: (schedule) => (`${epsPathOf(schedule)}` === `${eps}` ? null : { eps: [...eps] }),
          onProgress: (share) => say(withProgress('Moving…', share)),
        });
        return `Moved ${counted(moved.length, 'project')} to ${epsIds(eps).join(' / ') || 'the top level'}.`;
      }),

    /** Tells whether the priority is stored. */
    setPriority: async (id: string, priority: number): Promise<boolean> => {
      let isStored = false;
      await change(async () => {
        await updateStoredProjects([id], {
          change: ({ strategicPriority = defaultPriority }) =>
            strategicPriority === priority ? null : { strategicPriority: priority },
        });
        isStored = true;
      });
      return isStored;
    },

    reflect: (id: string) => change(() => createReflection(id)),

    mergeReflection: () => change(mergeOpenReflection),

    remove: async (ids: readonly string[], codes: readonly string[]) => {
      if (!(await askBeforeLoss(`Delete ${codes.join(', ')} from the database? This cannot be undone.`))) return;
      await change(() => deleteProjects(ids));
    },
  };
}
