export function Entitlement() {
  return null;
}
