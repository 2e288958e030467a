export function BadgesView() {
  return null;
}
