import { storedZip } from '../../../interchange/stored-zip';
import type { FilmFile } from './film-file';

/** Collects frames as numbered PNG files in a ZIP archive, with a short text about them. */
export function imageSeries(canvas: HTMLCanvasElement, about: string): FilmFile {
  const archive = storedZip(new Date());
  let count = 0;
  let missing = 0;
  return {
    add: async () => {
      const name = `frame_${String(count++).padStart(5, '0')}.png`;
      try {
        await archive.add(name, await pngOf(canvas));
      } catch {
        // A browser without room for one image may have some again for the next.
        missing++;
      }
    },
    finish: async () => {
      if (missing === count) throw new Error('The browser could not make the images.');
      await archive.add('README.txt', new Blob([about]));
      return archive.blob();
    },
    missing: () => missing,
    close: () => {},
  };
}

function pngOf(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob((image) => (image ? resolve(image) : reject(new Error('There is no image.'))), 'image/png');
  });
}
