import { webmType } from '../../../platform/video';
import { TimedWebm } from '../../../platform/webm';
import { delayMs } from '../../../ui/timing';
import type { FilmFile } from './film-file';

const noFrames = 'This browser cannot record a video frame by frame. Choose the series of images instead.';

/** What pictures need that differ little from the last one. */
const bitsPerPixel = 0.15;

/** How often, and after how many milliseconds, the browser is asked for a picture. The first one can take seconds. */
const mostQuestions = 10_000;
const questionMs = 4;

/**
 * Records frames as a WebM video, however long each of them takes to make. The browser's recorder is meant for live
 * pictures: it drops some when it is busy or paused, and notes for the rest when it got to them. So each one is waited
 * for, and gets its own time in the film. All of that goes on in a tab that nobody sees. It needs a browser that
 * `recordsSinglePictures`.
 */
export function recordFilm(canvas: HTMLCanvasElement, framesPerSecond: number): FilmFile {
  const mimeType = webmType()!;
  const stream = canvas.captureStream(0);
  const [track] = stream.getVideoTracks() as CanvasCaptureMediaStreamTrack[];
  const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: bitsPerSecond(canvas, framesPerSecond) });
  const webm = new TimedWebm(framesPerSecond);
  let wanted = 0;
  recorder.start();
  return {
    add: async () => {
      // The recorder gives a frame room by the time since the last one.
      const next = performance.now() + 1000 / framesPerSecond;
      wanted++;
      track.requestFrame();
      let questions = 0;
      while (webm.count < wanted) {
        if (recorder.state === 'inactive') throw new Error('The browser broke the video off.');
        // Without pauses, the questions come too fast to be counted.
        if (!document.hidden && questions++ > mostQuestions) throw new Error('The browser has stopped recording.');
        webm.add(await recordedSince(recorder));
        if (webm.count < wanted) await pause(questionMs);
      }
      // Which of them is which could not be told.
      if (webm.count > wanted) throw new Error(noFrames);
      await pause(next - performance.now());
    },
    finish: () => webm.film(),
    missing: () => 0,
    close: () => {
      if (recorder.state !== 'inactive') recorder.stop();
      track.stop();
    },
  };
}

/**
 * The first picture is made of nothing before it, and gets the bits of a certain time, however many pictures that has. With
 * fewer than these it has blocks of wrong colour and no fine lines, and players show it before they begin.
 */
function bitsPerSecond({ width, height }: HTMLCanvasElement, framesPerSecond: number): number {
  const pixels = width * height;
  return Math.round(Math.max(pixels * framesPerSecond * bitsPerPixel, 4_000_000 + 4 * pixels));
}

/** What has been recorded since the last question. */
async function recordedSince(recorder: MediaRecorder): Promise<Uint8Array<ArrayBuffer>> {
  const data = new Promise<Blob>((resolve) => {
    recorder.ondataavailable = (event) => resolve(event.data);
  });
  recorder.requestData();
  return new Uint8Array(await (await data).arrayBuffer());
}

/** A page that nobody sees does not pause: it would be woken only once a second. */
async function pause(ms: number): Promise<void> {
  if (ms > 0 && !document.hidden) await delayMs(ms);
}
