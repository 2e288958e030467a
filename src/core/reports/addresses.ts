/** Whether a text is an e-mail address that mails can go to, without a name or anything else around it. */
export function isAddress(text: string): boolean {
  return /^[^\s\p{Cc}@<>()[\]\\,;:"]+@[^\s\p{Cc}@<>()[\]\\,;:"]+$/u.test(text);
}

/** The e-mail addresses in a typed list, and what stands there that is none. On the internet, all end with the name of a domain. */
export function splitAddresses(text: string): { valid: string[]; invalid: string[] } {
  const parts = text.split(/[;,\r\n]/).flatMap((part) => part.trim() || []);
  const isValid = (part: string) => isAddress(part) && /@.+\.[\p{L}\p{M}\p{N}-]+$/u.test(part);
  return { valid: parts.filter(isValid), invalid: parts.filter((part) => !isValid(part)) };
}
