import type { XerTables } from '../../../src/core/schedule/schedule';
import { openXerFile, XerError } from '../../../src/interchange/xer/read-schedule';
import { P6Failure } from './failure';
import type { P6Request, P6Session } from './session';

/** Has P6 export a whole project as an XER file, which takes a privilege of its own. */
export function exportProject(p6: P6Session, objectId: string, request: P6Request = {}): Promise<Buffer> {
  const json = { FileType: 'XER', ProjectObjectId: [Number(objectId)] };
  return p6.ask('export the project', '/export/exportXERProject', { ...request, method: 'POST', json });
}

/** A project with all that P6 holds of it. Null when P6 lacks the export or refuses it to the user. */
export async function exportedTables(p6: P6Session, objectId: string): Promise<XerTables | null> {
  let file: Buffer;
  try {
    file = await exportProject(p6, objectId);
  } catch (error) {
    if (error instanceof P6Failure && error.refusedWith) return null;
    throw error;
  }
  if (!file.subarray(0, 20).includes('ERMHDR')) return null;
  try {
    return openXerFile(file);
  } catch (error) {
    throw error instanceof XerError ? new P6Failure('P6 has sent only a part of the project. Try again.') : error;
  }
}
