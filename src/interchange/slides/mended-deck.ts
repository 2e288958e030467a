import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';

/**
 * A deck of the library as its format wants it. Programs that go by the letter would offer to repair the original: it has
 * elements where none may stand, and lists parts that are not there.
 */
export function mendedDeck(deck: Uint8Array): Uint8Array<ArrayBuffer> {
  const files = unzipSync(deck);
  const change = (path: string, mend: (xml: string) => string) => {
    files[path] = strToU8(mend(strFromU8(files[path])));
  };
  change('[Content_Types].xml', (xml) =>
    xml.replace(/<Override PartName="\/(.*?)".*?\/>/g, (entry, path) => (path in files ? entry : '')),
  );
  change('ppt/presentation.xml', (xml) =>
    xml.replace(/(<p:sldIdLst>.*<\/p:sldIdLst>)(<p:notesMasterIdLst>.*<\/p:notesMasterIdLst>)/, '$2$1'),
  );
  for (const path of Object.keys(files).filter((path) => /^ppt\/charts\/chart\d+\.xml$/.test(path))) {
    change(path, (xml) =>
      xml
        .replaceAll('<c:lineChart>', '<c:lineChart><c:grouping val="standard"/>')
        .replaceAll('<c:invertIfNegative val="0"/>', '')
        .replace(/(<c:dLbls>(?:(?!<c:dLbls>).)*<\/c:dLbls>)(<c:marker>.*?<\/c:marker>)/gs, '$2$1')
        // A third axis is for charts with depth.
        .replace(/((?:<c:axId val="\d+"\/>){2})<c:axId val="\d+"\/>/g, '$1'),
    );
  }
  return zipSync(files);
}
