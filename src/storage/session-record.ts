import { aFlag, aNumberFrom, aText, listOf, oneOf, orNull, recordOf } from '../basics/shapes';
import type { StoredCopy } from '../core/schedule/schedule';
import { type ProjectFile, projectFileFormat, projectFileVersion } from '../interchange/project-file';
import { storedCopies } from '../interchange/stored-copies';
import type { PackedProject } from './packed-project';

/** What joins an autosaved project to the places that store projects. */
export interface StorageTies {
  /** The stored versions that it goes on from. Without them, nobody can tell whether it has been stored. */
  copies?: readonly StoredCopy[];
  /** The place that each project in it was read from, or stored in last. Earlier builds named none. */
  places?: readonly string[];
  /** Whether it holds work that no place has stored. */
  isUnsaved?: boolean;
  /** Whether that is all in the schedule. */
  isModelKept?: boolean;
}

/** Whose a session is. */
export interface SessionOwner {
  /** The name that its page holds for as long as it is there. */
  page: string;
  /** Counts the projects that have been open there, as a closed one may still be on its way to its place. */
  project: number;
}

/** What can be told of an autosaved project without unpacking it. */
export interface Session
  extends SessionOwner,
    StorageTies,
    Pick<ProjectFile, 'format' | 'version' | 'savedAt' | 'modelFileName'> {
  /** The project lies under this id, and no later state of it does. */
  id: string;
  /** Its XER tables lie under this one, for all records that have the same. */
  tablesId: string | null;
  projectCode: string;
  linkCount: number;
}

/** An autosaved project. It is all in memory, so it can be unpacked whatever becomes of the record. */
export interface Autosave extends Session {
  packed: PackedProject;
}

/** Whether a session may hold work that no place has stored. Earlier builds did not say. */
export const hasUnsavedWork = ({ isUnsaved }: StorageTies) => isUnsaved !== false;

/** What this application can read of a session, wherever it is kept. */
export const aSession = recordOf<Session>(
  {
    copies: storedCopies,
    places: listOf(aText),
    isUnsaved: aFlag,
    isModelKept: aFlag,
    page: aText,
    project: aNumberFrom(0, Number.MAX_SAFE_INTEGER),
    id: aText,
    format: oneOf([projectFileFormat]),
    version: aNumberFrom(0, projectFileVersion),
    savedAt: aText,
    modelFileName: orNull(aText),
    projectCode: aText,
    linkCount: aNumberFrom(0, Number.MAX_SAFE_INTEGER),
    tablesId: orNull(aText),
  },
  ['page', 'project', 'id', 'format', 'version', 'savedAt', 'modelFileName', 'projectCode', 'linkCount', 'tablesId'],
);
