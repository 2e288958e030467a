/** The digest of a user name and a password. Blanks around the name do not count; those of the password do. */
export function digestOfPair(user: string, password: string): Promise<string> {
  return sha256Hex(`${user.trim()}:${password}`);
}

/** The SHA-256 of a text in lower-case hexadecimal digits. Fails on a page that did not come over a secure line. */
async function sha256Hex(text: string): Promise<string> {
  if (!crypto.subtle) throw new Error('Signing in needs a secure connection. Open this page with https://.');
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
