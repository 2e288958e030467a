/** A film that is being made of what a canvas shows. */
export interface FilmFile {
  /** Takes the next frame. Until that is done, the canvas must stay as it is. */
  add: () => Promise<void>;
  /** All frames as one file. Fails with a sentence when there is no film. */
  finish: () => Promise<Blob>;
  /** How many frames the browser could not make. */
  missing: () => number;
  /** Frees what was needed. To be called however the film ends. */
  close: () => void;
}
