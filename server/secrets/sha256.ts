/*
 * Turns a text, read as UTF-8, into its 64-digit SHA-256 digest.
 */
import { createHash } from 'node:crypto';

/** In hexadecimal digits. */
export function sha256(text: string): string {
  return createHash('sha256').update(text).digest('hex');
}
