import { Inflate } from 'fflate';
import { SaxesParser } from 'saxes';
import type { Steps } from '../../basics/steps';

/** A workbook is an archive of XML documents. These are its parts by their paths, still packed. */
export type WorkbookParts = ReadonlyMap<string, WorkbookPart>;

interface WorkbookPart {
  isPacked: boolean;
  data: Uint8Array;
}

export type Attributes = Readonly<Record<string, string>>;

/** Who hears what a document holds. The names of its elements come without the prefixes that some programs write. */
interface PartReader {
  open?: (name: string, attributes: Attributes) => void;
  text?: (text: string) => void;
  close?: (name: string) => void;
}

const damaged = 'The workbook is cut off or damaged.';

/** The parts of an archive, without unpacking any. Throws a sentence when its directory cannot be read. */
export function openWorkbook(bytes: Uint8Array): WorkbookParts {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const number = (at: number) => view.getUint16(at, true);
  const longNumber = (at: number) => view.getUint32(at, true);
  const parts = new Map<string, WorkbookPart>();
  try {
    let end = bytes.length - 22;
    while (longNumber(end) !== 0x06054b50) end--;
    let entry = longNumber(end + 16);
    for (let left = number(end + 10); left > 0; left--) {
      const nameEnd = entry + 46 + number(entry + 28);
      const path = new TextDecoder().decode(bytes.subarray(entry + 46, nameEnd));
      const header = longNumber(entry + 42);
      const start = header + 30 + number(header + 26) + number(header + 28);
      const data = bytes.subarray(start, start + longNumber(entry + 20));
      parts.set(path.replace(/^\//, '').toLowerCase(), { isPacked: number(entry + 10) !== 0, data });
      entry = nameEnd + number(entry + 30) + number(entry + 32);
    }
  } catch (cause) {
    throw new Error(damaged, { cause });
  }
  return parts;
}

interface PartRelation {
  id: string;
  /** The last word of its kind, such as "worksheet". */
  type: string;
  path: string;
}

/** The parts that a part refers to; those of the whole archive with the empty path. */
export function* relationsInSteps(parts: WorkbookParts, path: string): Steps<PartRelation[]> {
  const relations: PartRelation[] = [];
  const folder = path.slice(0, path.lastIndexOf('/') + 1);
  yield* readPartInSteps(parts, `${folder}_rels/${path.slice(folder.length)}.rels`, {
    open(_name, { Id, Type = '', Target }) {
      if (!Id || !Target) return;
      const { pathname } = new URL(Target, `file:///${folder}`);
      relations.push({ id: Id, type: Type.slice(Type.lastIndexOf('/') + 1), path: decodeURI(pathname.slice(1)) });
    },
  });
  return relations;
}

/** Packed bytes that are read in one step. They may well unpack to a thousand times as many. */
const stepLength = 20_000;

/** The sheets of large projects have a tenth of it. Made to do harm, a small file can unpack to any size. */
const longestPart = 500_000_000;

/** Reads one document in short steps. A part that is not there is like an empty one. */
export function* readPartInSteps(parts: WorkbookParts, path: string, reader: PartReader): Steps {
  const { data, isPacked } = parts.get(path.toLowerCase()) ?? { data: new Uint8Array(), isPacked: false };
  const parser = new SaxesParser();
  const plainName = (name: string) => name.slice(name.indexOf(':') + 1);
  parser.on('opentag', ({ name, attributes }) => reader.open?.(plainName(name), attributes));
  parser.on('closetag', ({ name }) => reader.close?.(plainName(name)));
  parser.on('text', (text) => reader.text?.(text));
  parser.on('cdata', (text) => reader.text?.(text));
  parser.on('error', (error) => {
    throw error;
  });
  const decoder = new TextDecoder();
  let length = 0;
  const parse = (unpacked: Uint8Array) => {
    length += unpacked.length;
    if (length <= longestPart) parser.write(decoder.decode(unpacked, { stream: true }));
  };
  const inflate = new Inflate(parse);
  for (let from = 0; from < data.length; from += stepLength) {
    const slice = data.subarray(from, from + stepLength);
    const isLast = from + stepLength >= data.length;
    try {
      if (isPacked) inflate.push(slice, isLast);
      else parse(slice);
      if (isLast) parser.close();
    } catch (cause) {
      throw new Error(damaged, { cause });
    }
    if (length > longestPart) throw new Error('It is too large: unpacked, it takes more than 500 MB.');
    yield (from + slice.length) / data.length;
  }
}
