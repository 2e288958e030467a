export function FidicBooks() {
  return null;
}
