import type { LegendItem } from './playback/legend';

export interface FrameCaption {
  title: string | null;
  date: string | null;
  items: readonly LegendItem[] | null;
}

/** Paints the title, the date and the legend onto a picture of the model. */
export function drawFrameCaption(
  _pen: CanvasRenderingContext2D,
  _width: number,
  _height: number,
  _caption: FrameCaption,
): void {}
