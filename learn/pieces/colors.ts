/** The colours of the page for what is drawn on a canvas; the same values stand in `page.css`. */
export const C = {
  navy: '#16325C',
  ink: '#0E1F2E',
  teal: '#2C6B8B',
  grn: '#2E7D52',
  amb: '#B4862F',
  red: '#B03127',
  vio: '#5B4B8A',
  rule: '#C9D3DC',
  lt: '#F2F5F8',
  mute: '#5C6B78',
} as const;

/** Amber for texts, dark enough to be read. */
export const amberText = '#82601D';
