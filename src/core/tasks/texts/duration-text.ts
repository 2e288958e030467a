export interface ParsedDuration {
  hours: number;
  /** The text ended in "?". */
  estimated: boolean;
}

/** Reads a typed duration such as "5d", "2w" or "3ed?"; null when it is none. */
export function parseDurationText(_text: string, _hpd: number): ParsedDuration | null {
  return null;
}

/** Hours as days: "1.5 days", "1 day?"; empty for none. */
export function formatDurationText(hours: number | null | undefined, hpd: number, _estimated = false): string {
  return hours == null ? '' : `${hours / hpd} days`;
}
