export function RecoveryPlans() {
  return null;
}
