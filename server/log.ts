import { messageOf } from '../src/basics/errors';

/** Tells the operator of a failure. Only its message is written: its other fields may hold what was sent. */
export function logFailure(what: string, error: unknown): void {
  console.error(`${new Date().toISOString()} ${what}: ${reasonOf(error)}`);
}

/** The message of a failure in one line. Some failures of the network have only a code. */
export function reasonOf(error: unknown): string {
  return messageOf(error).split('\n')[0] || codeOf(error) || 'no reason given';
}

/** The system's name for a failure, such as "ENOENT". */
export function codeOf(error: unknown): string | undefined {
  return Object(error).code;
}
