import { decodeWindows1252 } from '../../../basics/windows-1252';

export const damagedFile = 'The IFC file is damaged and cannot be read. Export it again.';

/** Throws a sentence unless the bytes begin and end as an IFC file does. The IFC library takes half a file for a whole. */
export function checkIfcFile(bytes: Uint8Array): void {
  const head = headOf(bytes);
  if (head.trim() === '') throw new Error('The file is empty.');
  if (head.startsWith('PK')) throw new Error('The file is a ZIP archive. Unpack it and load the .ifc file inside.');
  if (/^\W*</.test(head) && /ifcxml|iso_10303_28/i.test(head))
    throw new Error('The file is ifcXML, which cannot be read. Export the model as a plain .ifc file.');
  if (!/ISO-10303-21\s*;/i.test(head)) throw new Error('The file is not an IFC model.');
  if (!/END-ISO-10303-21/i.test(decodeWindows1252(bytes.subarray(-edgeLength))))
    throw new Error('The IFC file is cut off before its end. Copy or export it again.');
}

/** The sentence for a file that the IFC library does not open. */
export function whyNotOpened(bytes: Uint8Array): string {
  const schema = schemaEntry.exec(headOf(bytes))?.[1];
  if (!schema || /^IFC(2X3|4|4X3(_RC\d)?)$/i.test(schema)) return damagedFile;
  return `The file's schema, ${schema}, is not supported. Export the model as IFC2X3, IFC4 or IFC4X3.`;
}

/** The beginning of a file, one letter for each byte. */
export const headOf = (bytes: Uint8Array) => decodeWindows1252(bytes.subarray(0, edgeLength));

export const schemaEntry = /FILE_SCHEMA\s*\(\s*\(\s*'([^']{1,40})'/i;

/** Room for comments before the first word, and for a signature or padding after the last. */
const edgeLength = 65_536;
