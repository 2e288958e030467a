export function RetainedLogic() {
  return null;
}
