import { keptSource } from '../../core/merged-projects/reflection';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredScheduleInSteps } from '../../interchange/stored-schedule';
import { isOfToday } from '../../interchange/xer/catch-up';
import type { OnProgress } from '../../storage/backend';
import { packAsText, unpackText } from '../../storage/large-json';
import { runInSteps } from '../../ui/timing';

/** What a reflection keeps of the project that it is a copy of. */
export function packSource(source: Schedule, onProgress?: OnProgress): Promise<string> {
  return packAsText(keptSource(source), onProgress);
}

/**
 * The source of a reflection as it was copied, opened like any stored project, with the tables that both came from. Null when
 * an earlier build has made the reflection, or what it keeps is damaged.
 */
export async function unpackSource(
  { reflectionOf, sourceXer, updatedAt }: Pick<Schedule, 'reflectionOf' | 'sourceXer' | 'updatedAt'>,
  state: 'asCopied' | 'asUpdated',
  onProgress?: OnProgress,
): Promise<Schedule | null> {
  const packed = reflectionOf?.[state];
  if (!packed) return null;
  try {
    const stored = Object(await unpackText(packed, onProgress));
    // After an update, the copy has the tables of another issue.
    const tables = stored.updatedAt === updatedAt ? { sourceXer } : {};
    return keptSource(await runInSteps(openStoredScheduleInSteps({ ...stored, ...tables })));
  } catch {
    return null;
  }
}

/**
 * A stored reflection that has just been opened. What was read anew in its tables is read anew in what it keeps of its source,
 * as long as the tables tell that: it would pass for an edit later.
 */
export async function withSourceOfToday(stored: Schedule | null, opened: Schedule): Promise<Schedule> {
  const { reflectionOf } = opened;
  const sourceXer = stored?.sourceXer;
  if (!reflectionOf?.asCopied || !sourceXer || isOfToday(sourceXer)) return opened;
  const { asCopied: _earlier, ...others } = reflectionOf;
  const source = await unpackSource({ ...opened, sourceXer }, 'asCopied');
  return { ...opened, reflectionOf: source ? { ...others, asCopied: await packSource(source) } : others };
}
