import { TimedWebm } from './webm';

export interface Recording {
  /** Ends the video with what the canvas shows now. The browser may still need seconds to work in what came before. */
  stop: () => void;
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
/** How far a browser that still records can be behind. */
const longestDelayMs = 30_000;

/** Starts to record a canvas as a WebM video of about some size, if there is a `webmType`. `drawOver` may add to each picture. */
export function recordCanvas(
  source: HTMLCanvasElement,
  size: Size,
  drawOver?: (picture: CanvasRenderingContext2D) => void,
): Recording {
  const mimeType = webmType()!;
  const copy = liveCopy(source, size, drawOver);
  const stream = copy.canvas.captureStream(framesPerSecond);
  const release = () => {
    copy.end();
    for (const track of stream.getTracks()) track.stop();
  };
  try {
    const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond });
    const webm = new TimedWebm(null);
    let lastMs = Infinity;
    const end = () => {
      if (recorder.state !== 'inactive') recorder.stop();
    };
    const video = videoOf(recorder, webm, () => webm.lastMs >= lastMs && end()).finally(release);
    recorder.start(pieceMs);
    const begun = performance.now();
    const stop = () => {
      if (lastMs < Infinity) return;
      lastMs = performance.now() - begun;
      copy.freeze();
      // The recorder drops what it has not worked in when it ends. A page that nobody sees gives it nothing more.
      setTimeout(end, document.hidden ? 0 : longestDelayMs);
    };
    return { stop, video };
  } catch (error) {
    release();
    throw error;
  }
}

/** The best kind of WebM video that the browser records; undefined when it records none. */
export function webmType(): string | undefined {
  return ['video/webm;codecs=vp9', 'video/webm'].find((type) => window.MediaRecorder?.isTypeSupported(type));
}

/** Whether the browser can be told which pictures of a canvas make a video. */
export function recordsSinglePictures(): boolean {
  const track: object | undefined = window.CanvasCaptureMediaStreamTrack?.prototype;
  return webmType() !== undefined && track !== undefined && 'requestFrame' in track;
}

function videoOf(recorder: MediaRecorder, webm: TimedWebm, onPiece: () => void): Promise<Blob> {
  let taken = Promise.resolve();
  return new Promise((resolve, reject) => {
    recorder.ondataavailable = ({ data }) => {
      taken = taken.then(async () => webm.add(new Uint8Array(await data.arrayBuffer())));
      taken.then(onPiece, reject);
    };
    recorder.onerror = () => reject(new Error('The browser broke the video off.'));
    recorder.onstop = () => taken.then(() => (webm.count > 0 ? webm.film() : new Blob())).then(resolve, reject);
  });
}

/**
 * A canvas that shows the source anew on every display frame, until it is frozen. A stream of the source itself would
 * stand still on days when nothing is drawn, and would change its size with the window.
 */
function liveCopy(source: HTMLCanvasElement, size: Size, drawOver?: (picture: CanvasRenderingContext2D) => void) {
  const canvas = document.createElement('canvas');
  const { width, height } = Object.assign(canvas, { width: even(size.width), height: even(size.height) });
  const picture = canvas.getContext('2d', { alpha: false })!;
  let frame = 0;
  let isFrozen = false;
  const copySource = () => {
    const scale = Math.max(width / even(source.width), height / even(source.height));
    const [drawnWidth, drawnHeight] = [source.width * scale, source.height * scale];
    const [left, top] = [Math.round((width - drawnWidth) / 2), Math.round((height - drawnHeight) / 2)];
    picture.drawImage(source, left, top, drawnWidth, drawnHeight);
    drawOver?.(picture);
  };
  const draw = () => {
    // Only what is drawn again comes into the stream.
    if (isFrozen) picture.drawImage(canvas, 0, 0);
    else copySource();
    frame = requestAnimationFrame(draw);
  };
  draw();
  const freeze = () => {
    isFrozen = true;
  };
  return { canvas, freeze, end: () => cancelAnimationFrame(frame) };
}

/** Many encoders and players take only pictures of an even width and height. */
const even = (pixels: number) => Math.max(2, 2 * Math.floor(pixels / 2));
