import { sum } from '../basics/numbers';
import { fileParts } from '../platform/files';

/** From here on, a field of 32 bits says only that the number stands in the ZIP64 extension. */
const most32 = 0xffffffff;

/**
 * Puts files into a ZIP archive as they are. Their content stays in blobs, which the browser moves to the disk, so the
 * archive can be larger than the memory.
 */
export function storedZip(changedAt: Date) {
  const archive = fileParts();
  const time = dosTime(changedAt);
  const directory: BlobPart[] = [];
  let count = 0;
  let directorySize = 0;
  let size = 0;
  const put = (...parts: BlobPart[]) => {
    const joined = new Blob(parts);
    archive.add(joined);
    size += joined.size;
  };
  return {
    /** Adds a file of less than 4 GB with a plain name. Fails when its content cannot be read. */
    add: async (name: string, content: Blob): Promise<void> => {
      const bytes = new Uint8Array(await content.arrayBuffer());
      const offset = size;
      const isFar = offset >= most32;
      const nameBytes = new TextEncoder().encode(name);
      // Version, flags, no compression, and what else the two headers of a file have in common.
      const { length } = bytes;
      const common = [isFar ? 45 : 20, 0, 0, time, crc32(bytes), length, length, nameBytes.length];
      const sizes = '22244442';
      put(fields(`4${sizes}2`, 0x04034b50, ...common, 0), nameBytes, bytes);
      const farOffset = isFar ? fields('228', 1, 8, offset) : new Uint8Array();
      const ownFields = [farOffset.length, 0, 0, 0, 0, Math.min(offset, most32)];
      const entry = fields(`42${sizes}222244`, 0x02014b50, 45, ...common, ...ownFields);
      directory.push(entry, nameBytes, farOffset);
      directorySize += entry.length + nameBytes.length + farOffset.length;
      count++;
    },
    /** The archive. Fails with a sentence when the browser has no room for it. */
    blob: (): Promise<Blob> => {
      const directoryAt = size;
      put(new Blob(directory));
      if (size >= most32 || count >= 0xffff) {
        const endAt = size;
        put(
          fields('4822448888', 0x06064b50, 44, 45, 45, 0, 0, count, count, directorySize, directoryAt),
          fields('4484', 0x07064b50, 0, endAt, 1),
        );
      }
      const shownCount = Math.min(count, 0xffff);
      const place = [Math.min(directorySize, most32), Math.min(directoryAt, most32)];
      put(fields('42222442', 0x06054b50, 0, 0, shownCount, shownCount, ...place, 0));
      return archive.blob('application/zip');
    },
  };
}

/** Numbers one behind the other, each in as many bytes as its digit says. */
function fields(sizes: string, ...values: number[]): Uint8Array<ArrayBuffer> {
  const lengths = [...sizes].map(Number);
  const bytes = new Uint8Array(sum(lengths));
  const view = new DataView(bytes.buffer);
  let at = 0;
  for (const [place, length] of lengths.entries()) {
    if (length === 2) view.setUint16(at, values[place], true);
    else if (length === 4) view.setUint32(at, values[place], true);
    else view.setBigUint64(at, BigInt(values[place]), true);
    at += length;
  }
  return bytes;
}

/** The local time to two seconds, with the date in the upper half. */
function dosTime(date: Date): number {
  const day = ((date.getFullYear() - 1980) << 9) | ((date.getMonth() + 1) << 5) | date.getDate();
  const time = (date.getHours() << 11) | (date.getMinutes() << 5) | (date.getSeconds() >> 1);
  return day * 0x10000 + time;
}

const crcTable = Uint32Array.from({ length: 256 }, (_, byte) => {
  let rest = byte;
  for (let bit = 0; bit < 8; bit++) rest = rest & 1 ? (rest >>> 1) ^ 0xedb88320 : rest >>> 1;
  return rest;
});

function crc32(bytes: Uint8Array): number {
  let rest = -1;
  for (let place = 0; place < bytes.length; place++) rest = (rest >>> 8) ^ crcTable[(rest ^ bytes[place]) & 0xff];
  return ~rest >>> 0;
}
