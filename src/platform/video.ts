export interface Recording {
  stop: () => void;
  /** Comes with the first picture, for which a browser can take seconds. */
  begun: Promise<void>;
  /**
   * What was recorded, once it has been stopped; empty when that came before the first picture. Fails with a sentence
   * when the browser gives up.
   */
  video: Promise<Blob>;
}

/** In pixels. */
interface Size {
  width: number;
  height: number;
}

const framesPerSecond = 30;
const videoBitsPerSecond = 8_000_000;
const pieceMs = 250;

/** Starts to record a canvas as a WebM video of about some size. `drawOver` may add to each picture. */
export function recordCanvas(
  source: HTMLCanvasElement,
  size: Size,
  drawOver?: (picture: CanvasRenderingContext2D) => void,
): Recording {
  const mimeType = webmType();
  const copy = liveCopy(source, size, drawOver);
  const stream = copy.canvas.captureStream(framesPerSecond);
  const release = () => {
    copy.end();
    for (const track of stream.getTracks()) track.stop();
  };
  try {
    const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond });
    recorder.start(pieceMs);
    const stop = () => {
      if (recorder.state !== 'inactive') recorder.stop();
    };
    const begun = new Promise<void>((resolve) => {
      recorder.addEventListener('dataavailable', ({ data }) => data.size > 0 && resolve());
    });
    return { stop, begun, video: videoOf(recorder).finally(release) };
  } catch (error) {
    release();
    throw error;
  }
}

/** The best kind of WebM video that the browser records. Fails with a sentence when it records none. */
export function webmType(): string {
  const mimeType = ['video/webm;codecs=vp9', 'video/webm'].find((type) => window.MediaRecorder?.isTypeSupported(type));
  if (!mimeType) throw new Error('This browser cannot record WebM videos.');
  return mimeType;
}

function videoOf(recorder: MediaRecorder): Promise<Blob> {
  const pieces: Blob[] = [];
  return new Promise((resolve, reject) => {
    recorder.ondataavailable = ({ data }) => data.size > 0 && pieces.push(data);
    recorder.onerror = () => reject(new Error('The browser broke the video off.'));
    recorder.onstop = () => resolve(new Blob(pieces, { type: 'video/webm' }));
  });
}

/**
 * A canvas that shows the source anew on every display frame. A stream of the source itself would stand still on days
 * when nothing is drawn, and would change its size with the window.
 */
function liveCopy(source: HTMLCanvasElement, size: Size, drawOver?: (picture: CanvasRenderingContext2D) => void) {
  const canvas = document.createElement('canvas');
  const { width, height } = Object.assign(canvas, { width: even(size.width), height: even(size.height) });
  const picture = canvas.getContext('2d', { alpha: false })!;
  let frame = 0;
  const draw = () => {
    const scale = Math.max(width / even(source.width), height / even(source.height));
    const [drawnWidth, drawnHeight] = [source.width * scale, source.height * scale];
    const [left, top] = [Math.round((width - drawnWidth) / 2), Math.round((height - drawnHeight) / 2)];
    picture.drawImage(source, left, top, drawnWidth, drawnHeight);
    drawOver?.(picture);
    frame = requestAnimationFrame(draw);
  };
  draw();
  return { canvas, end: () => cancelAnimationFrame(frame) };
}

/** Many encoders and players take only pictures of an even width and height. */
const even = (pixels: number) => Math.max(2, 2 * Math.floor(pixels / 2));
