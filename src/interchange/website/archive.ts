import type { Steps } from '../../basics/steps';
import type { Schedule } from '../../core/schedule/schedule';
import { zipTexts } from '../zip';
import { type WebSiteOptions, webSiteFolder } from './topics';
import { writeWebSiteInSteps } from './web-site';

/**
 * Packs a web site about a project into an archive with one folder, in short steps, some of which hand on its next
 * part. The result is the number of its pages.
 */
export function* packWebSiteInSteps(
  schedule: Schedule,
  options: WebSiteOptions,
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps<number> {
  const folder = webSiteFolder(schedule.projectCode);
  const archive = zipTexts(onPart);
  const pages = yield* writeWebSiteInSteps(schedule, options, (file, text) => archive.add(`${folder}/${file}`, text));
  archive.end();
  return pages;
}
