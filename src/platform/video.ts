export interface Recording {
  stop: () => void;
  /**
   * What was recorded, once it has been stopped; empty when that came before the first picture. Fails with a sentence
   * when the browser gives up.
   */
  video: Promise<Blob>;
}

const framesPerSecond = 30;
const videoBitsPerSecond = 8_000_000;
const pieceMs = 250;

/** Starts to record a canvas as a WebM video. `drawOver` may add to each picture. */
export function recordCanvas(
  source: HTMLCanvasElement,
  drawOver?: (picture: CanvasRenderingContext2D) => void,
): Recording {
  const mimeType = webmType();
  const copy = liveCopy(source, drawOver);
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
    return { stop, video: videoOf(recorder).finally(release) };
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
function liveCopy(source: HTMLCanvasElement, drawOver?: (picture: CanvasRenderingContext2D) => void) {
  const canvas = document.createElement('canvas');
  const { width, height } = Object.assign(canvas, { width: source.width, height: source.height });
  const picture = canvas.getContext('2d', { alpha: false })!;
  let frame = 0;
  const draw = () => {
    const scale = Math.max(width / source.width, height / source.height);
    const [drawnWidth, drawnHeight] = [source.width * scale, source.height * scale];
    picture.drawImage(source, (width - drawnWidth) / 2, (height - drawnHeight) / 2, drawnWidth, drawnHeight);
    drawOver?.(picture);
    frame = requestAnimationFrame(draw);
  };
  draw();
  return { canvas, end: () => cancelAnimationFrame(frame) };
}
