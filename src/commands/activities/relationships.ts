/*
 * Links or unlinks the selected activities as one commit. Both commands take their enabling, hint
 * and run from onTwoOrMore, which hands over only ids that can be seen, in table order, and shows
 * the hint when fewer than two remain.
 */
import { Link, Unlink } from 'lucide-react';
import { counted } from '../../basics/texts';
import { linkChain, unlinkActivities } from '../../core/edits/relationships';
import type { RelationshipType } from '../../core/schedule/activity';
import type { Command } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { onTwoOrMore } from './selection';

/** The command that links the selected activities one after another, in the order of the table. */
export function linkSelected(type: RelationshipType = 'FS'): Command {
  // Only the FS command gets the shortcut, since spreading false adds no property. Commands for
  // the other types can thus exist beside it without claiming the same keys.
  return {
    label: 'Link Activities',
    icon: Link,
    ...(type === 'FS' && { keys: ['Ctrl+L'] }),
    action: 'Linking',
    ...onTwoOrMore('Select two or more activities to link (Ctrl+click).', (schedule, ids) => {
      const { schedule: linked, added } = linkChain(schedule, ids, type);
      // Without a new link there is nothing to commit, so no empty undo step arises.
      if (added === 0) setStatusText('They are already linked.');
      else if (commitSchedule(() => linked, 'Link activities')) {
        setStatusText(`Linked ${counted(ids.length, 'activity')} ${type} in table order (${added} new).`);
      }
    }),
  };
}

export const unlinkSelected: Command = {
  label: 'Unlink Activities',
  icon: Unlink,
  action: 'Unlinking',
  ...onTwoOrMore('Select the linked activities to unlink.', (schedule, ids) => {
    const { schedule: unlinked, removed } = unlinkActivities(schedule, ids);
    if (commitSchedule(() => unlinked, 'Unlink activities'))
      setStatusText(`Removed ${counted(removed, 'relationship')}.`);
  }),
};
