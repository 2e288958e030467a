import { readUpload } from '../projects/upload';

/** What can be done in a thread of its own. Its arguments and its result are plain values, which are copied. */
export const works = { readUpload };

export type Works = typeof works;
