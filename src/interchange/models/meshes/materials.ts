import { type BufferGeometry, type Color, DoubleSide, type Material, MeshLambertMaterial, type Texture } from 'three';
import { entryOf } from '../../../basics/grouping';

/** Of what has no colour of its own. */
export const defaultColor = '#b8bec7';

type SourceMaterial = Material & { color?: Color; map?: Texture | null };

/**
 * Gives the materials of a model for those of its file: lit, double-sided, and one for all meshes that shared one.
 * A texture is kept only if its picture was in the file.
 */
export function modelMaterials() {
  const made = new Map<string, Material>();
  const materialOf = (source: SourceMaterial, geometry: BufferGeometry) => {
    const vertexColors = geometry.hasAttribute('color');
    const map = source.map?.image && geometry.hasAttribute('uv') ? source.map : null;
    const key = `${source.uuid} ${vertexColors} ${map !== null}`;
    return entryOf(made, key, () => {
      const color = vertexColors || map ? (source.color ?? '#ffffff') : plainColor(source);
      return new MeshLambertMaterial({ color, map, vertexColors, side: DoubleSide });
    });
  };
  return (source: Material | Material[], geometry: BufferGeometry) =>
    Array.isArray(source) ? source.map((one) => materialOf(one, geometry)) : materialOf(source, geometry);
}

function plainColor({ color, map }: SourceMaterial): Color | string {
  // Under a texture, writers leave the colour at white or black: it tells nothing once the texture is missing.
  const isLeftOver = map && (color?.getHex() === 0xffffff || color?.getHex() === 0);
  return color && !isLeftOver ? color : defaultColor;
}
