/** A project as titles have it: "HUT – Site hut", or its name alone where that is its ID too. */
export function projectTitle({ projectCode, projectName }: { projectCode: string; projectName: string }): string {
  return [...new Set([projectCode, projectName])].filter(Boolean).join(' – ');
}
