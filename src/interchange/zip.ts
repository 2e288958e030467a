import { Zip, ZipDeflate } from 'fflate';
import { type Steps, stages } from '../basics/steps';

/** So many bytes are packed in some thousandths of a second. */
const batchLength = 100_000;

/** Packs texts under their paths into an archive, in short steps, each of which hands on its next part. */
export function* zipInSteps(
  texts: ReadonlyMap<string, string>,
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps {
  const archive = new Zip((error, part) => {
    if (error) throw error;
    onPart(part as Uint8Array<ArrayBuffer>);
  });
  const parts = stages(Array.from(texts.values(), (text) => text.length));
  for (const [place, [path, text]] of [...texts].entries()) {
    const file = new ZipDeflate(path, { level: 6 });
    archive.add(file);
    yield* parts[place](inBatches(new TextEncoder().encode(text), file));
  }
  archive.end();
}

function* inBatches(bytes: Uint8Array, file: ZipDeflate): Steps {
  for (let from = 0; from < bytes.length; from += batchLength) {
    file.push(bytes.subarray(from, from + batchLength));
    yield from / bytes.length;
  }
  file.push(new Uint8Array(), true);
}
