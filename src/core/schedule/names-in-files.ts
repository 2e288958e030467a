import { withSettings } from '../../basics/unchanged';
import { isFromMsProject } from './lookups';
import type { NamesInFile, Schedule } from './schedule';
import { projectCodeIn, rootWbs, rowsOf, xerSourceOf } from './xer-source';
import { textInFile } from './xer-text';

/*
 * A project is called as its file calls it, until somebody gives it another ID or name here. Its next issue then comes under
 * names of its own: some contractors write the date into theirs each month.
 */

/** What a new project is called until it has a name. */
export const proposedNames = { code: 'NEW', name: 'New Project' };

type NamedProject = Pick<Schedule, 'projectCode' | 'projectName'> & Partial<Schedule>;

/** What the last issue of a project called it; nothing of one that was begun here. */
export function namesInLastIssue(project: NamedProject): NamesInFile {
  const { projectId = '', calledInFile, reflectionOf } = project;
  const source = xerSourceOf(project);
  if (source) {
    const code = projectCodeIn(rowsOf(source, 'PROJECT').find((row) => (row.proj_id ?? '') === projectId)!);
    return { code, name: rootWbs(source, projectId)?.wbs_name ?? code };
  }
  // Earlier builds have not kept it, and took over what each file of Microsoft Project said.
  return calledInFile ?? (isFromMsProject(project) && !reflectionOf ? namesHere(project) : {});
}

const namesHere = ({ projectCode, projectName }: NamedProject) => ({ code: projectCode, name: projectName });

/**
 * The names of a project after an update: those of the file, but for what was given here. A file of Microsoft Project has only its
 * own name for an ID, which copies and projects from elsewhere leave alone.
 */
export function namesAfterUpdate(open: Schedule, file: Schedule) {
  const isFromMsp = isFromMsProject(file);
  const areOwn = isFromMsp && (open.reflectionOf !== undefined || !isFromMsProject(open));
  const { calledInFile, ...names } = namesAfterIssue(open, namesHere(file), areOwn);
  return { ...names, calledInFile: isFromMsp ? calledInFile : undefined };
}

/** The names of a project that gets those of a newer issue, unless they were given here, and what is to be kept of these. */
export function namesAfterIssue(project: NamedProject, newer: NamesInFile, areOwn = false) {
  const before = { ...proposedNames, ...namesInLastIssue(project) };
  const settled = (own: string, last: string, next: string | undefined) => {
    // An XER file has "?" for letters that it cannot hold.
    const inFile = textInFile(own);
    const isOwn = areOwn || (own !== '' && last !== own && last !== inFile);
    const now = isOwn || next === undefined || next === inFile ? own : next;
    // What comes back as it was given here stays given.
    return { now, next: isOwn && next === own ? undefined : next };
  };
  const code = settled(project.projectCode, before.code, newer.code);
  const name = settled(project.projectName, before.name, newer.name);
  const calledInFile = withSettings<NamesInFile>({}, { code: code.next, name: name.next });
  return { projectCode: code.now, projectName: name.now, calledInFile };
}

/** Whether a file has the Project ID of a project: the one that it has here, or that of its last issue. */
export function hasIdOf(project: NamedProject, { projectCode }: NamedProject): boolean {
  return knownNames(project).some(({ code }) => code === projectCode);
}

/** The same of its ID or its name. */
export function isCalledLike(project: NamedProject, file: NamedProject): boolean {
  return hasIdOf(project, file) || knownNames(project).some(({ name }) => name === file.projectName);
}

/** A project from P6 may also have been updated from Microsoft Project since. */
function knownNames(project: NamedProject): NamesInFile[] {
  return [namesHere(project), namesInLastIssue(project), project.calledInFile ?? {}];
}
