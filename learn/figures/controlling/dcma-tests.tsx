export function DcmaTests() {
  return null;
}
