import inter from '@fontsource-variable/inter/wght.css?inline';
import montserrat from '@fontsource-variable/montserrat/wght.css?inline';
import { entryOf } from '../basics/grouping';

const shippedFaces = { Inter: inter, Montserrat: montserrat };

const loaded = new Map<string, Promise<unknown>>();

/**
 * Resolves when text in a shipped font can be drawn on a canvas, and measured, under the font's plain name. Where it
 * cannot be had, the next font of a list stands in.
 */
export async function drawnFontLoaded(family: keyof typeof shippedFaces): Promise<void> {
  await entryOf(loaded, family, () => load(family));
}

/** The page knows the files under another name, and loads them only if it uses them itself. */
function load(family: keyof typeof shippedFaces): Promise<unknown> {
  const style = document.createElement('style');
  style.textContent = shippedFaces[family].replaceAll(`${family} Variable`, family);
  document.head.append(style);
  // Every script at once: the names of projects and profiles can be in any.
  const faces = [...document.fonts].filter((face) => face.family.replaceAll(/["']/g, '') === family);
  return Promise.allSettled(faces.map((face) => face.load()));
}
