import type { OnProgress } from '../../backend';
import type { DriveAnswer, DriveRequests } from './drive-requests';

/** The largest file that both providers take in one request. */
export const simpleUploadLimit = 4_000_000;

/** Google wants parts in multiples of 256 KiB, Microsoft in multiples of 320 KiB. */
const partSize = 5 * 1024 * 1024;

export interface Upload {
  address: string;
  /** The failing statuses that are no failure, or that the caller deals with. */
  accepts: readonly number[];
  /** Where the provider wants the bytes to go on after a part that ended at `end`; null when it wants no more. */
  nextStart: (answer: DriveAnswer, end: number) => number | null;
  /** Throws when the file may no longer be written. */
  confirm: () => Promise<unknown>;
  onProgress: OnProgress | undefined;
}

/**
 * Sends a large file to an upload's address, and gives the last answer. The file changes only with the last part, and
 * an upload can take minutes: so it is just before that part that `confirm` is asked.
 */
export async function uploadInParts(requests: DriveRequests, content: Blob, upload: Upload): Promise<DriveAnswer> {
  const { address, accepts, nextStart, confirm, onProgress } = upload;
  try {
    for (let start = 0; ; ) {
      const end = Math.min(start + partSize, content.size);
      if (end === content.size) await confirm();
      const headers = { 'Content-Range': `bytes ${start}-${end - 1}/${content.size}` };
      const body = content.slice(start, end);
      const answer = await requests.askOpenly(address, { method: 'PUT', headers, body, accepts });
      const next = nextStart(answer, end);
      onProgress?.((next ?? end) / content.size);
      if (next === null) return answer;
      if (next <= start || next >= content.size) throw requests.unreadable();
      start = next;
    }
  } catch (error) {
    // An upload that cannot be called off expires by itself.
    await requests.askOpenly(address, { method: 'DELETE' }).catch(() => {});
    throw error;
  }
}
