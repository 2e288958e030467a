import { logFailure } from '../log';

/** The others take a server for stopped when it has said nothing for several times as long. */
const everyMs = 8000;

/** Does what takes long, and says again and again meanwhile that this server is still at it. */
export async function whileRenewing<Result>(
  renew: () => Promise<unknown>,
  work: () => Promise<Result>,
): Promise<Result> {
  // A database that does not answer may do so the next time.
  const renewing = setInterval(() => {
    renew().catch((error) => logFailure('Telling the other servers that this one is at work failed', error));
  }, everyMs);
  try {
    return await work();
  } finally {
    clearInterval(renewing);
  }
}
