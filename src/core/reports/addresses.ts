/** Whether a text has the form of an e-mail address on the internet. */
function isEmailAddress(text: string): boolean {
  return /^[^\s@]+@[^\s@][^\s@.]*\.[^\s@]+$/.test(text.trim());
}

/** The e-mail addresses in a typed list, and what stands there that is none. */
export function splitAddresses(text: string): { valid: string[]; invalid: string[] } {
  const parts = text.split(/[;,\r\n]/).flatMap((part) => part.trim() || []);
  return { valid: parts.filter(isEmailAddress), invalid: parts.filter((part) => !isEmailAddress(part)) };
}
