import { type Steps, stages } from '../../basics/steps';
import type { Schedule } from '../../core/schedule/schedule';
import { zipInSteps } from '../zip';
import { type WebSiteOptions, webSiteFolder } from './topics';
import { buildWebSiteInSteps } from './web-site';

/**
 * Packs a web site about a project into an archive with one folder, in short steps, some of which hand on its next
 * part. The result is the number of its pages.
 */
export function* packWebSiteInSteps(
  schedule: Schedule,
  options: WebSiteOptions,
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps<number> {
  const [building, packing] = stages([1, 2]);
  const files = yield* building(buildWebSiteInSteps(schedule, options));
  const folder = webSiteFolder(schedule.projectCode);
  const paths = new Map(Array.from(files, ([name, text]) => [`${folder}/${name}`, text]));
  yield* packing(zipInSteps(paths, onPart));
  const styleSheets = 1;
  return files.size - styleSheets;
}
