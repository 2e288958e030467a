/*
 * Packs two small texts into an archive, reads them back with an independent unzipper, then checks
 * raw header bytes that unpacking alone may not verify.
 */
import { unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { storedZip } from './stored-zip';

const text = (content: Uint8Array) => Buffer.from(content).toString();

test('files are found in the archive as they were', async () => {
  const zip = storedZip(new Date(2026, 4, 17, 13, 30, 8));
  await zip.add('one.txt', new Blob(['first']));
  await zip.add('two.txt', new Blob(['second, longer']));
  const bytes = new Uint8Array(await (await zip.blob()).arrayBuffer());
  const files = unzipSync(bytes);
  expect(Object.entries(files).map(([name, content]) => [name, text(content)])).toEqual([
    ['one.txt', 'first'],
    ['two.txt', 'second, longer'],
  ]);
  // "first" has this checksum; the time is that of the clock, to two seconds.
  const header = new DataView(bytes.buffer);
  // Signature, version, flags and method fill the first 10 bytes, and the time the next 4.
  expect(header.getUint32(14, true)).toBe(0x9271ee57);
  // Month index 4 is stored as 5, and 8 seconds as 4.
  expect(header.getUint32(10, true)).toBe(
    (((2026 - 1980) << 9) | (5 << 5) | 17) * 0x10000 + ((13 << 11) | (30 << 5) | 4),
  );
});
