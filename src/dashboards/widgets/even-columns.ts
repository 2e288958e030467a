/** As few columns as make no more rows, so that four charts stand two by two rather than three and one. */
export function evenColumns(count: number, most: number): number {
  return Math.ceil(count / Math.ceil(count / Math.max(1, most)));
}
