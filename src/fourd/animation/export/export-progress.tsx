/** How far an export is, with the button that cancels it. */
export function ExportProgress() {
  return null;
}
