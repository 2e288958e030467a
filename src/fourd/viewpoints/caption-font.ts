import { drawnFontLoaded } from '../../ui/drawn-fonts';

/** Resolves when the font of the captions can be measured. Without it, they are drawn in the next font of their list. */
export function captionFontLoaded(): Promise<void> {
  return drawnFontLoaded('Inter');
}
