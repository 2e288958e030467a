import { generateKeyPairSync, sign, X509Certificate } from 'node:crypto';

/** A new key with a certificate that it has signed itself. Node can make the one but has no writer for the other. */
export function throwAwayCertificate(): { key: string; cert: string } {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const ecdsaWithSha256 = sequence(objectId('2a8648ce3d040302'));
  const commonName = sequence(objectId('550403'), der(0x0c, Buffer.from('127.0.0.1')));
  const name = sequence(der(0x31, commonName));
  const serialNumber = der(0x02, Buffer.of(1));
  const validity = sequence(...['200101000000Z', '491231000000Z'].map((time) => der(0x17, Buffer.from(time))));
  const keyInfo = publicKey.export({ type: 'spki', format: 'der' });
  // Node trusts an address only if it stands here; and only the third version of certificates has a place for it.
  const version = der(0xa0, der(0x02, Buffer.of(2)));
  const alternativeName = sequence(objectId('551d11'), der(0x04, sequence(der(0x87, Buffer.of(127, 0, 0, 1)))));
  const extensions = der(0xa3, sequence(alternativeName));
  const signed = sequence(version, serialNumber, ecdsaWithSha256, name, validity, name, keyInfo, extensions);
  const signature = der(0x03, Buffer.of(0), sign('sha256', signed, privateKey));
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    cert: new X509Certificate(sequence(signed, ecdsaWithSha256, signature)).toString(),
  };
}

const sequence = (...parts: Buffer[]) => der(0x30, ...parts);
const objectId = (hex: string) => der(0x06, Buffer.from(hex, 'hex'));

/** One value in the encoding of certificates: its kind, its length and its content. */
function der(tag: number, ...parts: Buffer[]): Buffer {
  const content = Buffer.concat(parts);
  const size = content.length;
  const length = size < 0x80 ? [size] : size < 0x100 ? [0x81, size] : [0x82, size >> 8, size & 0xff];
  return Buffer.concat([Buffer.of(tag, ...length), content]);
}
