import { BackSide, DoubleSide, ShaderMaterial, type ShaderMaterialParameters } from 'three';
import { entryOf } from '../../../basics/grouping';
import { elementFragmentShader, elementVertexShader } from './element-shader';
import { screenColor, type ViewPalette } from './palettes';
import { opacityRanges, type Pass } from './passes';
import type { SunUniforms } from './sun';

/** Faces step back a little, so that the edges on them are not swallowed. */
const behindEdges = { polygonOffset: true, polygonOffsetFactor: 1, polygonOffsetUnits: 1 };

const passSettings: Record<Pass, ShaderMaterialParameters> = {
  solid: behindEdges,
  // These do not step back, so that the floor inside a cut wall wins over the slab on which it stands.
  caps: { side: BackSide },
  ghost: { transparent: true, depthWrite: false, ...behindEdges },
  veiled: { transparent: true, ...behindEdges },
  edges: { transparent: true, depthWrite: false },
};

/** The few materials that all batches share. Each knows only what its pass needs, which keeps the plain case quick. */
export class Materials {
  /** Draws what the sun sees. */
  readonly casting: ShaderMaterial;
  hasShadows = true;
  private readonly made = new Map<string, ShaderMaterial>();
  private readonly sun: SunUniforms;
  private readonly shared = {
    ghostTint: { value: screenColor('#000000') },
    ghostInk: { value: screenColor('#000000') },
    pixelsAtOneMetre: { value: 1 },
  };

  constructor(sun: SunUniforms) {
    this.sun = sun;
    this.casting = this.make('caps', { CASTING: true, CUT: true }, { side: DoubleSide, colorWrite: false });
  }

  of(pass: Pass, isCut: boolean, hasMap: boolean): ShaderMaterial {
    const defines = {
      [pass.toUpperCase()]: true,
      CUT: isCut,
      MAPPED: hasMap && pass !== 'edges' && pass !== 'caps',
      SHADOWED: this.hasShadows && (pass === 'solid' || pass === 'veiled'),
    };
    const key = `${pass} ${Object.values(defines)}`;
    return entryOf(this.made, key, () => this.make(pass, defines, passSettings[pass]));
  }

  setPalette({ ghostTint, ghostInk }: ViewPalette): void {
    this.shared.ghostTint.value = screenColor(ghostTint);
    this.shared.ghostInk.value = screenColor(ghostInk);
  }

  /** Takes the pixels that one metre covers at a distance of one metre. */
  setScale(pixels: number): void {
    this.shared.pixelsAtOneMetre.value = pixels;
  }

  dispose(): void {
    for (const material of [this.casting, ...this.made.values()]) material.dispose();
    this.made.clear();
  }

  private make(pass: Pass, defines: Record<string, boolean>, settings: ShaderMaterialParameters): ShaderMaterial {
    const own = { looks: { value: null }, map: { value: null }, opacities: { value: opacityRanges[pass] } };
    return new ShaderMaterial({
      vertexShader: elementVertexShader,
      fragmentShader: elementFragmentShader,
      uniforms: { ...own, ...this.shared, ...this.sun },
      defines,
      clipping: true,
      ...settings,
    });
  }
}
