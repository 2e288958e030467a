import { decodeWindows1252 } from '../../../basics/windows-1252';
import { signs } from './step-signs';

/** The text between two quotation marks of an IFC file. */
export function stepText(bytes: Uint8Array, from: number, to: number): string {
  for (let at = from; at < to; at++) {
    const byte = bytes[at];
    if (byte > 127 || byte < signs.space || byte === signs.quote || byte === signs.backslash)
      return unescaped(decode(bytes.subarray(from, to)));
  }
  return asciiText(bytes, from, to);
}

/** For short texts, a browser's decoder takes many times as long. */
export function asciiText(bytes: Uint8Array, from: number, to: number): string {
  if (to - from >= codeLists.length) return decode(bytes.subarray(from, to));
  const codes = codeLists[to - from];
  for (let at = from; at < to; at++) codes[at - from] = bytes[at];
  return String.fromCharCode(...codes);
}

/** A list of each length, used again and again: a file has millions of texts, and each would leave one behind. */
const codeLists = Array.from({ length: 100 }, (_, length) => Array<number>(length).fill(0));

const utf8 = new TextDecoder();

/** Letters beyond ASCII ought to be escaped, but some programs write them in UTF-8 and others in their code page. */
function decode(bytes: Uint8Array): string {
  const text = utf8.decode(bytes);
  return text.includes('\ufffd') ? decodeWindows1252(bytes) : text;
}

const escapes = /''|\\\\|\\X([24])\\([\dA-F]*)\\X0\\|\\X\\([\dA-F]{2})|\\S\\(''|.)|\\P([A-I])\\|[\r\n]/gi;

/** A text with the letters that its escapes stand for. */
function unescaped(text: string): string {
  let alphabet = 1;
  return text.replace(escapes, (whole, width?: string, codes?: string, byte?: string, low?: string, page?: string) => {
    if (codes) return (codes.match(width === '2' ? /.{4}/g : /.{8}/g) ?? []).map(letterOf).join('');
    if (byte) return letterOf(byte);
    if (low) return new TextDecoder(`iso-8859-${alphabet}`).decode(Uint8Array.of(low.charCodeAt(0) + 128));
    if (page) alphabet = page.toUpperCase().charCodeAt(0) - 64;
    return whole === "''" || whole === '\\\\' ? whole[0] : '';
  });
}

function letterOf(hexadecimal: string): string {
  const code = Number.parseInt(hexadecimal, 16);
  return code <= 0x10ffff ? String.fromCodePoint(code) : '\ufffd';
}
