/*
 * Checks how password work is limited, with a scrypt that waits a millisecond instead of hashing,
 * so that the outcome depends on who waits behind whom.
 */
import { expect, it, vi } from 'vitest';
import { hashNewPassword, takingPassword } from './passwords';

vi.mock(import('node:crypto'), async (original) => {
  const scrypt = (_password: unknown, _salt: unknown, length: number, _cost: unknown, done: CallableFunction) =>
    setTimeout(done, 1, null, Buffer.alloc(length));
  return { ...(await original()), scrypt: scrypt as never };
});

it('takes no more strangers at once than it can check in seconds, and has administrators wait behind none', async () => {
  let checked = 0;
  const signIn = () => takingPassword(() => hashNewPassword('correct horse')).then(() => checked++);
  const strangers = Promise.allSettled(Array.from({ length: 40 }, signIn));
  await hashNewPassword('correct horse');
  expect(checked).toBeLessThan(5);
  const refused = (await strangers).flatMap((end) => (end.status === 'rejected' ? end.reason.status : []));
  // Of 40 sign-ins at once 22 find a place, and the other 40 - 22 = 18 are refused.
  expect(refused).toEqual(Array(18).fill(503));
  await signIn();
});
