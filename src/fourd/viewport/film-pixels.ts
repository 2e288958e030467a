import type { Size } from '../../ui/use-size';
import type { ModelViewer } from '../viewer/model-viewer';

/** As many as a browser can record while the sequence plays. */
const mostPixels = 2560 * 1440;
const slowestPictureMs = 100;

/** The size of a film of the view, which must do for a screen though the view is only a part of one. */
export function filmSize({ canvas }: ModelViewer): Size {
  const ratio = filmRatio(canvas);
  return { width: ratio * canvas.clientWidth, height: ratio * canvas.clientHeight };
}

/** Draws the view with all pixels of its film, unless that takes so long that the film would stutter. */
export function drawForFilm(viewer: ModelViewer): void {
  viewer.setPixelRatio(filmRatio(viewer.canvas));
  awaitPicture(viewer.canvas);
  const begun = performance.now();
  viewer.renderNow();
  awaitPicture(viewer.canvas);
  if (performance.now() - begun > slowestPictureMs) viewer.setPixelRatio(null);
}

/** The pixels for each of the page's: two, but never fewer than the view has anyway. */
function filmRatio({ clientWidth, clientHeight, width }: HTMLCanvasElement): number {
  return Math.max(width / clientWidth, Math.min(2, Math.sqrt(mostPixels / (clientWidth * clientHeight))));
}

/** The graphics card is only done when its picture can be read. */
function awaitPicture(canvas: HTMLCanvasElement): void {
  const pixel = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!;
  pixel.drawImage(canvas, 0, 0, 1, 1);
  pixel.getImageData(0, 0, 1, 1);
}
