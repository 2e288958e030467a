import { extractText, getDocumentProxy } from 'unpdf';

/** What stands in a PDF, and the size of its first page. */
export async function readPdf(content: Buffer): Promise<{ text: string; width: number; height: number }> {
  // The library wants it; Node.js has had it since version 22.
  Object(globalThis).Iterator ??= { prototype: Object.getPrototypeOf(Object.getPrototypeOf([].values())) };
  const document = await getDocumentProxy(new Uint8Array(content));
  const [, , width, height] = (await document.getPage(1)).view;
  const { text } = await extractText(document, { mergePages: true });
  return { text, width, height };
}
