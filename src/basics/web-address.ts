/** Null for what is no address of the web, and so must neither become a link nor be asked for data. */
export function webPageAt(address: string): URL | null {
  return /^https?:\/\//i.test(address) && URL.canParse(address) ? new URL(address) : null;
}

export function stripTrailingSlashes(address: string): string {
  // Looked for at every slash, the end would take long to find behind a million of them.
  return address.replace(/(?<!\/)\/+$/, '');
}
