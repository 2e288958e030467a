import { BackSide, type ShaderMaterialParameters } from 'three';

/** One sweep over those elements whose opacity lies in a range. */
export interface Pass {
  /** By which the shader knows it. */
  name: string;
  opacities: [above: number, upTo: number];
  draws: 'faces' | 'edges';
  settings: ShaderMaterialParameters;
  /** It casts shadows and takes them. */
  isSunlit?: true;
  /** It is drawn from far to near. */
  isSorted?: true;
  /** It is left out of very large models. */
  isFinish?: true;
  /** It draws only solids that a cut has laid open. */
  isInside?: true;
}

/** The layer of the scene on which lies what casts a shadow. */
export const castingLayer = 1;

// A little off the round figures, so that the graphics card, which computes less exactly, comes to the same answer.
const [none, faint, half, full, any] = [0.0005, 0.2005, 0.5005, 0.9995, 2];

/** The opacities that cast a shadow. */
export const castingOpacities: Pass['opacities'] = [half, any];

/** Faces step back a little, so that the edges on them are not swallowed. */
const opaque = { polygonOffset: true, polygonOffsetFactor: 0.7, polygonOffsetUnits: 1 };
const lines = { transparent: true, depthWrite: false };
const blended = { ...opaque, ...lines };

/** In the order in which they are drawn. */
export const passes: readonly Pass[] = [
  { name: 'SOLID', opacities: [full, any], draws: 'faces', settings: opaque, isSunlit: true },
  { name: 'CAPS', opacities: [full, any], draws: 'faces', settings: { ...opaque, side: BackSide }, isInside: true },
  { name: 'SHEER', opacities: [faint, half], draws: 'faces', settings: blended },
  { name: 'CAPS', opacities: [half, full], draws: 'faces', settings: { ...blended, side: BackSide }, isInside: true },
  {
    name: 'VEILED',
    opacities: [half, full],
    draws: 'faces',
    settings: { ...blended, depthWrite: true },
    isSunlit: true,
    isSorted: true,
  },
  { name: 'EDGES', opacities: [faint, any], draws: 'edges', settings: lines, isFinish: true },

  // Thirty ghosts behind each other would add up to a fog without form, in which the work is lost. So all of them are
  // only hinted at, and just the nearest is drawn in full. It is found last, when its depth can hide nothing else.
  { name: 'HINT', opacities: [none, faint], draws: 'faces', settings: blended, isFinish: true },
  {
    name: 'GHOST',
    opacities: [none, faint],
    draws: 'faces',
    settings: { ...blended, depthWrite: true, colorWrite: false },
  },
  { name: 'GHOST', opacities: [none, faint], draws: 'faces', settings: blended },
  { name: 'GHOST_EDGES', opacities: [none, faint], draws: 'edges', settings: lines, isFinish: true },
];

/** The passes in which something takes part: a bit for each, by its place in the list. */
export function passesOf(opacity: number, isLaidOpen: boolean, hasFinish: boolean): number {
  let bits = 0;
  for (let place = 0; place < passes.length; place++) {
    const { opacities, isInside, isFinish } = passes[place];
    if ((isInside && !isLaidOpen) || (isFinish && !hasFinish)) continue;
    if (opacity > opacities[0] && opacity <= opacities[1]) bits |= 1 << place;
  }
  return bits;
}
