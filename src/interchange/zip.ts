import { Zip, ZipDeflate } from 'fflate';

interface TextArchive {
  /** Adds to the text of a file. One file follows the other. */
  add: (path: string, text: string) => void;
  end: () => void;
}

/** Packs texts into a ZIP archive, whose parts are handed on as they come. */
export function zipTexts(onPart: (part: Uint8Array<ArrayBuffer>) => void): TextArchive {
  const archive = new Zip((error, part) => {
    if (error) throw error;
    onPart(part as Uint8Array<ArrayBuffer>);
  });
  const encoder = new TextEncoder();
  let file: ZipDeflate | undefined;
  const endFile = () => file?.push(new Uint8Array(), true);
  return {
    add: (path, text) => {
      if (file?.filename !== path) {
        endFile();
        file = new ZipDeflate(path, { level: 6 });
        archive.add(file);
      }
      file.push(encoder.encode(text));
    },
    end: () => {
      endFile();
      archive.end();
    },
  };
}
