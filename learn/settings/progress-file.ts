import { type CourseSave, readCourseSave } from '../state/course-save';

/** All progress as the text of a file. */
export function progressText(S: CourseSave): string {
  return JSON.stringify(S, null, 2);
}

/** The progress in such a text. Throws a sentence for the learner when it holds none, or a damaged one. */
export function readProgressText(text: string): CourseSave {
  const read = readCourseSave(JSON.parse(text));
  if (!read) throw new Error('not a Vantrel Learn progress file');
  if (!read.isSound) throw new Error('Part of the progress in it is damaged. Export it again on the other machine.');
  return read.save;
}
