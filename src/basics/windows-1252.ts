/** What Windows-1252 has in the places from 128 to 159. It leaves five of them undefined. */
const specials = [...'€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ'];

const decoder = new TextDecoder('windows-1252');

/** The platform decodes many times faster than a loop, but some versions of Node.js leave these bytes as they are. */
export function decodeWindows1252(bytes: Uint8Array): string {
  return decoder.decode(bytes).replace(/[\x80-\x9f]/g, (letter) => specials[letter.charCodeAt(0) - 128]);
}

const specialBytes = new Map(specials.map((letter, place) => [letter.charCodeAt(0), 128 + place]));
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
    const byte = unit < 128 || (unit > 159 && unit < 256) ? unit : specialBytes.get(unit);
    bytes[i] = byte ?? questionMark;
    if (byte === undefined && !isSecondHalf(unit)) lostCharacters++;
  }
  return { bytes, lostCharacters };
}

/** Rare characters, such as emoji, take two places in a text. */
const isSecondHalf = (unit: number) => unit >= 0xdc00 && unit <= 0xdfff;
