export interface ResourceNameEntry {
  name: string;
  /** 1 is 100 %. */
  units: number;
}

/** Reads "Mason[50%], Crane". Names that hold a comma are found among the known ones. */
export function parseResourceNames(_text: string, _knownNames: Iterable<string> = []): ResourceNameEntry[] {
  return [];
}
