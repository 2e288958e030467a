/*
 * Runs the measurements of the 3D view inside a browser page and hands their figures back as
 * benchmark subjects. The measuring module is imported here for its types alone; its code reaches
 * the page as a bundled script, whose exports are called by name on the global bench.
 */
import { pageScript } from '../scripts/page-script';
import { inBrowser } from './browser';
import { type Figures, once, type Subject } from './measure';
import type * as inPage from './viewer-in-page';

/**
 * Bundled on first use and shared by the eight subjects, each of which adds it to a page of its
 * own run.
 */
const script = once(() => pageScript('bench/viewer-in-page.ts'));

/** What the 3D view takes for a model of 50,000 elements, all linked. */
export const viewerSubjects: Subject[] = [
  measuredInPage('3D view: a frame of playback / the same picture with nothing changing', 1.5, 'playbackFrame'),
  measuredInPage('3D view: a frame of a guided tour / of the player', 1.1, 'tourFrame'),
  measuredInPage('3D view: a frame of a guided tour with its work in focus / of the player', 2, 'focusedTourFrame'),
  measuredInPage('3D view: a new model is drawn while the page stays usable / all at once', 2, 'newModel'),
  measuredInPage('3D view: a click finds its element / a frame with nothing changing', 1, 'click'),
  measuredInPage('3D view: a frame with nothing changing / one plain merged buffer', 1.5, 'stillFrame'),
  measuredInPage(
    '3D view: a frame in which all elements are pulled apart / one with nothing changing',
    1.5,
    'explodeFrame',
  ),
  measuredInPage(
    '3D view: splitting 5,000 linked elements into 20 parts each / building 100,000 elements of their own',
    1,
    'splitting',
  ),
];

/**
 * The name ends up inside a string of code, which the compiler cannot check. Its type does that
 * instead: a renamed export breaks the calls above.
 */
function measuredInPage(name: string, goal: number, measurement: keyof typeof inPage): Subject {
  const measure = () =>
    inBrowser(async (page) => {
      await page.goto('about:blank');
      await page.addScriptTag({ content: await script() });
      return page.evaluate<Figures>(`bench.${measurement}()`);
    });
  return { name, goal, measure };
}
