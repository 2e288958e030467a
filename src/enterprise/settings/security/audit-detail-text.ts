const mostCharacters = 160;

/** The details of an audit entry in one line. A fingerprint would take most of it, and says nothing to a reader. */
export function auditDetailText(detail: Record<string, unknown>): string {
  return Object.entries(detail)
    .filter(([name]) => name !== 'sha256')
    .map(([name, value]) => `${name}: ${typeof value === 'object' ? JSON.stringify(value) : value}`)
    .join(' · ')
    .slice(0, mostCharacters);
}
