import { fileParts } from '../platform/files';

/** From here on, a field of 32 bits says only that the number stands in the ZIP64 extension. */
const most32 = 0xffffffff;

/** The sizes of the fields in bytes, each with its value. */
type Fields = readonly (readonly [size: 2 | 4 | 8, value: number])[];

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
      const common: Fields = [
        [2, isFar ? 45 : 20],
        [2, 0],
        [2, 0],
        [4, time],
        [4, crc32(bytes)],
        [4, bytes.length],
        [4, bytes.length],
        [2, nameBytes.length],
      ];
      put(record(0x04034b50, [...common, [2, 0]]), nameBytes, bytes);
      const entry = record(0x02014b50, [
        [2, 45],
        ...common,
        [2, isFar ? 12 : 0],
        [2, 0],
        [2, 0],
        [2, 0],
        [4, 0],
        [4, Math.min(offset, most32)],
      ]);
      const farOffset = isFar
        ? fieldBytes([
            [2, 1],
            [2, 8],
            [8, offset],
          ])
        : new Uint8Array();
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
          record(0x06064b50, [
            [8, 44],
            [2, 45],
            [2, 45],
            [4, 0],
            [4, 0],
            [8, count],
            [8, count],
            [8, directorySize],
            [8, directoryAt],
          ]),
          record(0x07064b50, [
            [4, 0],
            [8, endAt],
            [4, 1],
          ]),
        );
      }
      put(
        record(0x06054b50, [
          [2, 0],
          [2, 0],
          [2, Math.min(count, 0xffff)],
          [2, Math.min(count, 0xffff)],
          [4, Math.min(directorySize, most32)],
          [4, Math.min(directoryAt, most32)],
          [2, 0],
        ]),
      );
      return archive.blob('application/zip');
    },
  };
}

const record = (signature: number, fields: Fields) => fieldBytes([[4, signature], ...fields]);

function fieldBytes(fields: Fields): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(fields.reduce((sum, [size]) => sum + size, 0));
  const view = new DataView(bytes.buffer);
  let at = 0;
  for (const [size, value] of fields) {
    if (size === 2) view.setUint16(at, value, true);
    else if (size === 4) view.setUint32(at, value, true);
    else view.setBigUint64(at, BigInt(value), true);
    at += size;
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
