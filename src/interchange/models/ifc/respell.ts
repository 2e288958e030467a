import { headOf, schemaEntry } from './file-checks';
import { capitalise } from './step-signs';

/** Rewrites, in place, what a file means well but the IFC library does not take: small letters, and issues of a schema. */
export function respell(bytes: Uint8Array): void {
  const head = headOf(bytes);
  if (/file_schema|#\d+\s*=\s*[A-Z]*[a-z]/.test(head)) capitalise(bytes);

  // The addenda and corrigenda of a schema, such as IFC4X3_TC1, describe geometry as the schema itself does.
  const entry = schemaEntry.exec(head);
  const issue = entry && /^(IFC(?:2X3|4|4X3))_?(?:ADD|TC)\d/i.exec(entry[1]);
  if (!issue) return;
  const written = `${entry[1]}'`;
  const plain = `${issue[1]}'`.padEnd(written.length);
  bytes.set(new TextEncoder().encode(plain), entry.index + entry[0].length - written.length);
}
