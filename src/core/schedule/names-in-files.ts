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

/** What a copy of a project is called, whose export may come into the project itself. */
export const nameOfCopy = (name: string) => `${name} (reflection)`;

type NamedProject = Pick<Schedule, 'projectCode' | 'projectName'> & Partial<Schedule>;

/**
 * What the files of a project call it, but for names that they have from here; nothing of one that was begun here. An update
 * notes it: an export may come back, and a merge brings the file of a copy.
 */
export function namesByFiles(project: NamedProject): NamesInFile {
  return project.namedByFiles ?? namesInLastFile(project);
}

function namesInLastFile(project: NamedProject): NamesInFile {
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
  const areOwn = isFromMsProject(file) && (open.reflectionOf !== undefined || !isFromMsProject(open));
  const isCalledByP6 = areOwn && xerSourceOf(open) !== null;
  const isOfCopy = [open.projectName, textInFile(open.projectName)].map(nameOfCopy).includes(file.projectName);
  const before = namesByFiles(open);
  const settled = (part: keyof NamesInFile) => {
    const [own, next] = [namesHere(open)[part], namesHere(file)[part]];
    const isOwn = areOwn || (own !== '' && own !== (before[part] ?? proposedNames[part]));
    // An XER file has "?" for letters that it cannot hold.
    const isFromHere = isOfCopy || next === own || next === textInFile(own);
    return { now: isOwn || isFromHere ? own : next, byFiles: isFromHere || isCalledByP6 ? before[part] : next };
  };
  const [code, name] = [settled('code'), settled('name')];
  const namedByFiles = withSettings<NamesInFile>({}, { code: code.byFiles, name: name.byFiles });
  return { projectCode: code.now, projectName: name.now, namedByFiles };
}

/** Whether a file has the Project ID of a project: the one that it has here, or one that its files had. */
export function hasIdOf(project: NamedProject, { projectCode }: Pick<Schedule, 'projectCode'>): boolean {
  return knownNames(project).some(({ code }) => code === projectCode);
}

/** The same of its ID or its name. */
export function isCalledLike(project: NamedProject, file: NamedProject): boolean {
  return hasIdOf(project, file) || knownNames(project).some(({ name }) => name === file.projectName);
}

/** A project from P6 may also have been updated from Microsoft Project since. */
function knownNames(project: NamedProject): NamesInFile[] {
  return [namesHere(project), namesByFiles(project), namesInLastFile(project), project.calledInFile ?? {}];
}
