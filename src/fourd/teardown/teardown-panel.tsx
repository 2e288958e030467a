/** Takes the model apart, and leads a tour through the work. */
export function TeardownPanel() {
  return null;
}
