export function Weightage() {
  return null;
}
