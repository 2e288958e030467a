/** The bytes from 128 to 159 that Windows-1252 defines, with their Unicode code points. */
const windows1252Specials: ReadonlyMap<number, number> = new Map([
  [128, 0x20ac],
  [130, 0x201a],
  [131, 0x0192],
  [132, 0x201e],
  [133, 0x2026],
  [134, 0x2020],
  [135, 0x2021],
  [136, 0x02c6],
  [137, 0x2030],
  [138, 0x0160],
  [139, 0x2039],
  [140, 0x0152],
  [142, 0x017d],
  [145, 0x2018],
  [146, 0x2019],
  [147, 0x201c],
  [148, 0x201d],
  [149, 0x2022],
  [150, 0x2013],
  [151, 0x2014],
  [152, 0x02dc],
  [153, 0x2122],
  [154, 0x0161],
  [155, 0x203a],
  [156, 0x0153],
  [158, 0x017e],
  [159, 0x0178],
]);

const decoder = new TextDecoder('windows-1252');

/** The platform decodes many times faster than a loop, but some versions of Node.js leave these bytes as they are. */
export function decodeWindows1252(bytes: Uint8Array): string {
  return decoder.decode(bytes).replace(/[\x80-\x9f]/g, (letter) => {
    const byte = letter.charCodeAt(0);
    return String.fromCharCode(windows1252Specials.get(byte) ?? byte);
  });
}

const specialBytes = new Map([...windows1252Specials].map(([byte, codePoint]) => [codePoint, byte]));
const questionMark = 63;

export interface EncodedText {
  bytes: Uint8Array<ArrayBuffer>;
  /** How many characters the code page lacks, and became question marks. */
  lostCharacters: number;
}

export function encodeWindows1252(text: string): EncodedText {
  const bytes = new Uint8Array(text.length);
  let lostCharacters = 0;
  // Most files are plain ASCII, which the platform copies many times faster.
  if (new TextEncoder().encodeInto(text, bytes).read === text.length) return { bytes, lostCharacters };
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    // The bytes that it leaves undefined go back as they were read: files of other code pages have letters there.
    const byte = unit < 128 || (unit < 256 && !windows1252Specials.has(unit)) ? unit : specialBytes.get(unit);
    bytes[i] = byte ?? questionMark;
    if (byte === undefined && !isSecondHalf(unit)) lostCharacters++;
  }
  return { bytes, lostCharacters };
}

/** Rare characters, such as emoji, take two places in a text. */
const isSecondHalf = (unit: number) => unit >= 0xdc00 && unit <= 0xdfff;
