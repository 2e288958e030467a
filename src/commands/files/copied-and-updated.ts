import { withPlanOfFile } from '../../core/edits/earlier-plan';
import { type CopyStates, updatedSides } from '../../core/merged-projects/shared-ids';
import type { Schedule } from '../../core/schedule/schedule';
import { xerSourceOf } from '../../core/schedule/xer-source';
import { withCarriedOver } from '../../interchange/update/carry-over';
import { readXerScheduleInSteps } from '../../interchange/xer/read-schedule';
import { runInSteps } from '../../ui/timing';
import { packSource, unpackSource } from './kept-source';

/**
 * What a project was like when a copy of it was made. If both have been updated since, it is updated with the file of the one
 * that came first: then that differs from it only by what people have changed there.
 */
export async function copiedAndUpdated(states: CopyStates): Promise<Schedule> {
  const { copy, copied } = states;
  const { earlier } = updatedSides(states);
  if (!earlier) return copied;
  const tables = xerSourceOf(earlier);
  const known = tables
    ? updatedWith(copied, await runInSteps(readXerScheduleInSteps(tables, { projectId: earlier.projectId })))
    : earlier === copy && (await unpackSource(copy, 'asUpdated'));
  return known ? { ...known, updatedAt: earlier.updatedAt! } : copied;
}

/**
 * What a reflection keeps of its source once a file updates it. One of Microsoft Project leaves no tables that would tell later
 * what has been changed since, so the source is also kept as the file would have updated it.
 */
export async function keptThroughUpdate(reflection: Schedule, file: Schedule): Promise<Pick<Schedule, 'reflectionOf'>> {
  if (!reflection.reflectionOf) return {};
  const { asUpdated: _earlier, ...reflectionOf } = reflection.reflectionOf;
  if (xerSourceOf(file)) return { reflectionOf };
  const source = (await unpackSource(reflection, 'asUpdated')) ?? (await unpackSource(reflection));
  return {
    reflectionOf: source ? { ...reflectionOf, asUpdated: await packSource(updatedWith(source, file)) } : reflectionOf,
  };
}

function updatedWith(source: Schedule, file: Schedule): Schedule {
  return withPlanOfFile(withCarriedOver(source, file, {}));
}
