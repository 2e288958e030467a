import type { Renames } from '../../core/merged-projects/repointed';
import type { FileTrait } from '../../core/schedule/activity-fields';
import { isFromMsProject } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';

/** What an update is made of. */
export interface Versions {
  /** The open project as P6 knew it; nothing of one that came from elsewhere. */
  older: Partial<Schedule>;
  newer: Schedule;
  own: Schedule;
  /** Finds the records of the older issue and of the open project in the newer issue. */
  to: Renames;
  /** The ids of the assignments that were added here. */
  added: ReadonlySet<string>;
}

/**
 * The fields of a record in which what was entered here may outlast an update: those that the file has no place for, and of an
 * XER file also those that are kept both here and in P6. Of a file from Microsoft Project no older issue is at hand that
 * would tell who has changed something, so there the newer one holds.
 */
export function heldFields<Item extends object>(
  table: Record<keyof Item, readonly string[]>,
  newer: Schedule,
): (keyof Item)[] {
  const isFromMsp = isFromMsProject(newer);
  const lacking: FileTrait = isFromMsp ? 'notInMspXml' : 'notInXer';
  return (Object.keys(table) as (keyof Item)[]).filter((field) => {
    const traits = table[field];
    if (traits.includes('derived') || traits.includes('run')) return false;
    return traits.includes(lacking) || (!isFromMsp && traits.includes('kept'));
  });
}
