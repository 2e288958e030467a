import { createCipheriv, createDecipheriv, createHmac, hkdfSync, randomBytes } from 'node:crypto';

/** What takes the server's key. */
export interface Vault {
  /**
   * Encrypts a secret for one destination, such as a host with its account. A record that was changed to name another
   * one then no longer gives it away.
   */
  seal: (secret: string, ...destination: string[]) => string;
  /** The secret; null when it was sealed for another destination or by another key. */
  open: (sealed: string, ...destination: string[]) => string | null;
  /** A digest of some text that nobody can make without the key, in hexadecimal digits. */
  sign: (text: string) => string;
}

const method = 'aes-256-gcm';

export function vaultOf(key: string): Vault {
  const derived = (use: string) => Buffer.from(hkdfSync('sha256', key, '', use, 32));
  const forSecrets = derived('secrets');
  const forSigning = derived('signing');
  return {
    seal: (secret, ...destination) => {
      const start = randomBytes(12);
      const cipher = createCipheriv(method, forSecrets, start).setAAD(Buffer.from(JSON.stringify(destination)));
      const sealed = Buffer.concat([cipher.update(secret, 'utf8'), cipher.final()]);
      return [start, cipher.getAuthTag(), sealed].map((part) => part.toString('base64')).join('.');
    },
    open: (text, ...destination) => {
      const [start, tag, sealed] = text.split('.').map((part) => Buffer.from(part, 'base64'));
      try {
        const decipher = createDecipheriv(method, forSecrets, start, { authTagLength: 16 })
          .setAAD(Buffer.from(JSON.stringify(destination)))
          .setAuthTag(tag);
        return Buffer.concat([decipher.update(sealed), decipher.final()]).toString();
      } catch {
        return null;
      }
    },
    sign: (text) => createHmac('sha256', forSigning).update(text).digest('hex'),
  };
}
