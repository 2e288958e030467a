import { Color, LinearSRGBColorSpace } from 'three';

/** The colours of the 3D view in one theme. */
export interface ViewPalette {
  /** At the horizon, where ground and sky fade into each other. */
  background: string;
  sky: string;
  ground: string;
  shadow: string;
  gridLine: string;
  mainLine: string;
  /** Ghosts lean towards this, so that white ones show on a light ground and black ones on a dark. */
  ghostTint: string;
  ghostInk: string;
}

export const palettes: Record<'light' | 'dark', ViewPalette> = {
  light: {
    background: '#eef1f5',
    sky: '#d3e0f0',
    ground: '#e7eaee',
    shadow: '#c0c7d2',
    gridLine: '#d9dee5',
    mainLine: '#c3c9d2',
    ghostTint: '#7487a3',
    ghostInk: '#3c495c',
  },
  dark: {
    background: '#1b1f25',
    sky: '#11151c',
    ground: '#242a32',
    shadow: '#161a20',
    gridLine: '#2a3038',
    mainLine: '#3a424d',
    ghostTint: '#a9b8cd',
    ghostInk: '#c9d5e6',
  },
};

/** A colour with the figures that the screen is given, which is how the shaders take it. */
export function screenColor(text: string): Color {
  return new Color().setStyle(text, LinearSRGBColorSpace);
}
