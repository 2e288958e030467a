import { expect, it, vi } from 'vitest';
import { hashNewPassword } from './passwords';

vi.mock(import('node:crypto'), async (original) => {
  const scrypt = (_password: unknown, _salt: unknown, length: number, _cost: unknown, done: CallableFunction) =>
    setTimeout(done, 1, null, Buffer.alloc(length));
  return { ...(await original()), scrypt: scrypt as never };
});

it('takes no more new passwords at once than it can hash in seconds', async () => {
  const hashes = await Promise.allSettled(Array.from({ length: 40 }, () => hashNewPassword('correct horse')));
  const refused = hashes.flatMap((hash) => (hash.status === 'rejected' ? hash.reason.status : []));
  expect(refused).toEqual(Array(18).fill(503));
  await hashNewPassword('correct horse');
});
