import { DoubleSide, ShaderMaterial, type ShaderMaterialParameters } from 'three';
import { entryOf } from '../../../basics/grouping';
import { elementFragmentShader, elementVertexShader } from './element-shader';
import { screenColor, type ViewPalette } from './palettes';
import { castingOpacities, type Pass, passes } from './passes';
import type { SunUniforms } from './sun';

/** What a pass has to be able to do beyond the plain case. */
interface Needs {
  cuts: boolean;
  map: boolean;
  shadows: boolean;
}

/** The few materials that all batches share. Each knows only what it needs, which keeps the plain case quick. */
export class Materials {
  /** Draws what the sun sees. */
  readonly casting: ShaderMaterial;
  private readonly made = new Map<string, ShaderMaterial>();
  private readonly sun: SunUniforms;
  private readonly shared = {
    ghostTint: { value: screenColor('#000000') },
    ghostInk: { value: screenColor('#000000') },
    pixelsAtOneMetre: { value: 1 },
  };

  constructor(sun: SunUniforms) {
    this.sun = sun;
    this.casting = this.make(castingOpacities, { CASTING: true, CUT: true }, { side: DoubleSide, colorWrite: false });
  }

  of(pass: Pass, { cuts, map, shadows }: Needs): ShaderMaterial {
    const isLine = pass.draws === 'edges';
    const defines = {
      [pass.name]: true,
      LINE: isLine,
      CUT: cuts,
      MAPPED: map && !isLine,
      SHADOWED: shadows && pass.isSunlit === true,
    };
    const key = `${passes.indexOf(pass)} ${Object.values(defines)}`;
    return entryOf(this.made, key, () => this.make(pass.opacities, defines, pass.settings));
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

  private make(opacities: Pass['opacities'], defines: Record<string, boolean>, settings: ShaderMaterialParameters) {
    const own = { looks: { value: null }, map: { value: null }, opacities: { value: opacities } };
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
