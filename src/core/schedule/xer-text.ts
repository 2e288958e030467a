import { decodeWindows1252, encodeWindows1252 } from '../../basics/windows-1252';

/** Control characters become blanks. DEL stays: it is how P6 itself writes the line breaks within a value. */
export const cleanText = (text: string) => text.replace(/[^ -\uffff]+/g, ' ');

/** A text as the file of it is read. */
export function textInFile(text: string): string {
  return isPlain.test(text) ? text : decodeWindows1252(encodeWindows1252(cleanText(text)).bytes);
}

const isPlain = /^[ -~]*$/;
