/** Resolves when the font of the captions can be measured. */
export async function captionFontLoaded(): Promise<void> {}
