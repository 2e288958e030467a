import { aText, recordOf } from '../basics/shapes';
import { resultOf, type Steps } from '../basics/steps';
import type {
  AppearanceProfile,
  ElementGroup,
  ElementLink,
  ElementSegment,
  EquipmentPath,
  LinkRule,
  ModelIssue,
  Presentation,
} from '../core/model/records';
import type { Schedule, StoredCopy } from '../core/schedule/schedule';
import { readJsonInSteps } from './read-json';
import { storedCopies } from './stored-copies';
import { aModelIssue, storedModelParts } from './stored-model-parts';
import { normalizePresentation } from './stored-presentation';
import { aVersion } from './team/project-list';
import { writeJsonInSteps } from './write-json';

export const projectFileFormat = 'vantrel-project';
export const projectFileVersion = 2;

/** What belongs to a project: the schedule and the 4D parts. The 3D model itself stays in its own file. */
export interface ProjectParts {
  modelFileName: string | null;
  /** Null until a model has been loaded from a file. */
  modelIssue: ModelIssue | null;
  schedule: Schedule | null;
  links: ElementLink[];
  rules: LinkRule[];
  profiles: AppearanceProfile[];
  segments: ElementSegment[];
  groups: ElementGroup[];
  paths: EquipmentPath[];
  presentation: Presentation;
}

/** The parts of a project out of what holds more than them. */
export function projectParts(source: ProjectParts): ProjectParts {
  const { modelFileName, modelIssue, schedule, links, rules, profiles, segments, groups, paths, presentation } = source;
  return { modelFileName, modelIssue, schedule, links, rules, profiles, segments, groups, paths, presentation };
}

/** Whether two states of a project would be saved alike, as no part has been replaced between them. */
export function haveSameParts(one: ProjectParts, other: ProjectParts): boolean {
  return Object.entries(projectParts(one)).every(([name, part]) => part === other[name as keyof ProjectParts]);
}

/** A whole project as it is saved, wherever it is kept. */
export interface ProjectFile extends ProjectParts {
  format: typeof projectFileFormat;
  version: number;
  /** ISO text of the moment of saving. */
  savedAt: string;
  /** The stored versions that differ only in how the project is filed: the first and the last, which is this one. */
  filedAnew?: FiledAnew;
  /** The versions in other places that it goes on from. Only a place of one's own is told of them. */
  copies?: readonly StoredCopy[];
}

interface FiledAnew {
  from: number;
  to: number;
}

const aFiledAnew = recordOf<FiledAnew>({ from: aVersion, to: aVersion }, ['from', 'to']);

/** The record that is stored for a project, made now. */
export function makeProjectFile(parts: ProjectParts): ProjectFile {
  return {
    format: projectFileFormat,
    version: projectFileVersion,
    savedAt: new Date().toISOString(),
    ...parts,
  };
}

/** The text of a project file, made now. */
export function serializeProjectFile(parts: ProjectParts): string {
  const texts: string[] = [];
  resultOf(serializeProjectFileInSteps(parts, (text) => texts.push(text)));
  return texts.join('');
}

/** The same in short steps, each of which hands on the next part of the text. */
export function serializeProjectFileInSteps(parts: ProjectParts, onPart: (text: string) => void): Steps {
  return writeJsonInSteps(makeProjectFile(parts), onPart);
}

/** The project in a text. Missing parts take their defaults; a text that is no project file throws. */
export function parseProjectFile(text: string): ProjectFile {
  return projectFileOf(JSON.parse(text));
}

/** The same from the bytes of a file, in short steps. */
export function* parseProjectFileInSteps(bytes: Uint8Array): Steps<ProjectFile> {
  return projectFileOf(yield* readJsonInSteps(bytes));
}

/** The project in a value from outside, by the same rules. */
export function projectFileOf(json: unknown): ProjectFile {
  const stored = json as Partial<Record<keyof ProjectFile, unknown>> | null;
  if (stored?.format !== projectFileFormat) throw new Error('Not a Vantrel project file');
  const version = (stored.version ?? 0) as number;
  if (version > projectFileVersion) {
    throw new Error(`Project file version ${version} is newer than this app supports`);
  }
  const filedAnew = aFiledAnew(stored.filedAnew);
  const copies = storedCopies(stored.copies);
  return {
    format: projectFileFormat,
    version: (stored.version as number | undefined) ?? projectFileVersion,
    savedAt: aText(stored.savedAt) ?? '',
    ...(filedAnew && { filedAnew }),
    ...(copies && { copies }),
    modelFileName: aText(stored.modelFileName) ?? null,
    modelIssue: aModelIssue(stored.modelIssue) ?? null,
    schedule: (stored.schedule as Schedule | undefined) ?? null,
    ...storedModelParts(stored),
    presentation: normalizePresentation(stored.presentation),
  };
}
