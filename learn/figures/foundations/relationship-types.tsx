export function RelationshipTypes() {
  return null;
}
