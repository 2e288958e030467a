import { storedZip } from '../../../interchange/stored-zip';
import type { FilmFile } from './film-file';
// Not in a file of its own, which an update of the application may have taken from the server by now.
import PngWorker from './png.worker?worker&inline';

/** Collects frames as numbered PNG files in a ZIP archive, with a short text about them. */
export function imageSeries(canvas: HTMLCanvasElement, about: string): FilmFile {
  const archive = storedZip(new Date());
  const worker = new PngWorker();
  let count = 0;
  let missing = 0;
  /** Never fails: a browser without room for one image may have some again for the next. */
  const put = async (name: string) => {
    try {
      await archive.add(name, await packed(await createImageBitmap(canvas), worker));
    } catch {
      missing++;
    }
  };
  let lastOne = Promise.resolve();
  return {
    // While one image is packed, the next is painted.
    add: async () => {
      await lastOne;
      lastOne = put(`frame_${String(count++).padStart(5, '0')}.png`);
    },
    finish: async () => {
      await lastOne;
      if (missing === count) throw new Error('The browser could not make the images.');
      await archive.add('README.txt', new Blob([about]));
      return archive.blob();
    },
    missing: () => missing,
    close: () => worker.terminate(),
  };
}

/** A picture as a PNG image. The page would take its time for that in a tab that nobody sees. */
function packed(picture: ImageBitmap, worker: Worker): Promise<Blob> {
  return new Promise((resolve, reject) => {
    worker.onmessage = ({ data: image }: MessageEvent<Blob | null>) => (image ? resolve(image) : reject(new Error()));
    worker.onerror = reject;
    worker.postMessage(picture, [picture]);
  });
}
