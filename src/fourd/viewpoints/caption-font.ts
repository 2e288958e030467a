import interFaces from '@fontsource-variable/inter/wght.css?inline';

let loaded: Promise<unknown> | null = null;

/** Resolves when the font of the captions can be measured. Without it, they are drawn in the next font of their list. */
export async function captionFontLoaded(): Promise<void> {
  loaded ??= loadInter();
  await loaded;
}

/** Captions ask for "Inter"; the shipped files stand under another name, and a page in another font never loads them. */
function loadInter(): Promise<unknown> {
  const style = document.createElement('style');
  style.textContent = interFaces.replaceAll('Inter Variable', 'Inter');
  document.head.append(style);
  // Every script at once: the names of projects and profiles can be in any.
  const faces = [...document.fonts].filter(({ family }) => family.replaceAll(/["']/g, '') === 'Inter');
  return Promise.allSettled(faces.map((face) => face.load()));
}
