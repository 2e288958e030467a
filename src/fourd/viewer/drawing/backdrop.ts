/*
 * Paints sky, ground and grid on one rectangle that fills the picture, with no geometry for the
 * ground. Each pixel gets a ray from the eye, and the fragment shader works out where it meets the
 * ground. The eye is counted from the ground's middle, so the ground has to be laid before the
 * camera is handed over for a picture.
 */
import { Box3, Matrix4, Mesh, type PerspectiveCamera, PlaneGeometry, ShaderMaterial, Vector3 } from 'three';
import { screenColor, type ViewPalette } from './palettes';
import { type SunUniforms, sunShader } from './sun';

/**
 * The plane's corners, from -1 to 1, already are screen positions. Both rays reach one unit ahead
 * of the camera, so one depth serves view and world alike.
 */
const vertexShader = /* glsl */ `
  uniform mat4 unproject;
  varying vec3 vViewRay;
  varying vec3 vRay;
  varying float vHeight;

  void main() {
    vViewRay = vec3((unproject * vec4(position.xy, 0.0, 1.0)).xy, -1.0);
    vRay = vViewRay * mat3(viewMatrix);
    vHeight = position.y;
    gl_Position = vec4(position.xy, 0.0, 1.0);
  }
`;

/**
 * An eye 10 above the ground and a ray with y of -0.5 give a depth of 20; a negative depth puts
 * the ground behind the eye. The derivatives are taken before the branch, since GLSL leaves them
 * undefined within one that varies by pixel. Clipping planes remove the grid but not the ground.
 */
const fragmentShader = /* glsl */ `
  uniform vec3 background, sky, ground, shadow, gridLine, mainLine;
  uniform vec3 eye; // counted from the middle of the ground
  uniform float radius, spacing, grid;
  uniform mat4 sunFromView;
  varying vec3 vViewRay;
  varying vec3 vRay;
  varying float vHeight;
  #if NUM_CLIPPING_PLANES > 0
    uniform vec4 clippingPlanes[NUM_CLIPPING_PLANES];
  #endif
  ${sunShader}

  // Lines a pixel wide, which fade before they come close enough to shimmer.
  float lines(vec2 cells, vec2 perPixel) {
    vec2 line = max(1.0 - abs(fract(cells + 0.5) - 0.5) / perPixel, 0.0) * clamp(1.3 - perPixel * 6.0, 0.0, 1.0);
    return max(line.x, line.y);
  }

  void main() {
    float up = max(0.5 * vHeight + 0.5, 0.0);
    vec3 color = mix(background, sky, up * up);
    float depth = -eye.y / vRay.y;
    vec2 spot = eye.xz + depth * vRay.xz;
    vec2 cells = spot / spacing;
    vec2 perPixel = fwidth(cells) + 1e-6;
    float presence = 1.0 - smoothstep(0.3, 1.0, length(spot) / radius);
    if (depth > 0.0 && presence > 0.0) {
      vec3 point = depth * vViewRay;
      float drawn = grid;
      #if NUM_CLIPPING_PLANES > 0
        for (int i = 0; i < NUM_CLIPPING_PLANES; i++) {
          if (dot(-point, clippingPlanes[i].xyz) > clippingPlanes[i].w) drawn = 0.0;
        }
      #endif
      vec3 floor = mix(ground, gridLine, drawn * lines(cells, perPixel));
      floor = mix(floor, mainLine, drawn * 0.7 * lines(cells / 5.0, perPixel / 5.0));
      #ifdef SHADOWED
        vec3 fromSun = (sunFromView * vec4(point, 1.0)).xyz;
        if (eye.y > 0.0 && all(lessThan(abs(fromSun.xy - 0.5), vec2(0.5)))) {
          floor *= mix(shadow / ground, vec3(1.0), 0.5 * (sunlit(fromSun, 1.5) + sunlit(fromSun, -3.5)));
        }
      #endif
      color = mix(color, floor, presence);
    }
    gl_FragColor = vec4(color, 1.0);
  }
`;

/** The ground of an empty view. */
const emptySite = new Box3(new Vector3(-40, 0, -40), new Vector3(40, 0, 40));

/** Sky, ground and grid. They are painted behind everything, so the ground hides nothing, from above or below. */
export class Backdrop {
  readonly mesh: Mesh<PlaneGeometry, ShaderMaterial>;
  private readonly middle = new Vector3();
  private readonly uniforms = {
    unproject: { value: new Matrix4() },
    eye: { value: new Vector3() },
    radius: { value: 1 },
    spacing: { value: 1 },
    grid: { value: 1 },
  };

  constructor(sun: SunUniforms) {
    // The copy is shallow: the material shares the inner objects, so later writes to their values
    // reach the shader.
    const uniforms = { ...this.uniforms, ...sun };
    const settings = { depthTest: false, depthWrite: false, clipping: true };
    this.mesh = new Mesh(
      new PlaneGeometry(2, 2),
      new ShaderMaterial({ vertexShader, fragmentShader, uniforms, ...settings }),
    );
    // Culling would test the small plane at the world's origin, though the shader puts it across
    // the whole screen.
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = -100;
    this.layUnder(emptySite);
  }

  /** Lays the ground under a model, with a grid that suits its size. */
  layUnder(modelBox: Box3): void {
    const box = modelBox.isEmpty() ? emptySite : modelBox;
    // A box that is a single point has no diagonal, and a length of zero has no logarithm to round
    // by.
    const diagonal = box.min.distanceTo(box.max) || 1;
    // What reaches below zero is taken to be dug in. On the tips of its piles, a site would seem to hover.
    box.getCenter(this.middle).setY(box.min.y < 0 && box.max.y > 0 ? 0 : box.min.y);
    this.uniforms.radius.value = 1.5 * diagonal;
    // The empty site has a diagonal of about 113, which gives 4.5 and so cells of 5.
    this.uniforms.spacing.value = roundLength(diagonal / 25);
  }

  setPalette(palette: ViewPalette): void {
    const { uniforms } = this.mesh.material;
    for (const name of ['background', 'sky', 'ground', 'shadow', 'gridLine', 'mainLine'] as const) {
      uniforms[name] ??= { value: null };
      uniforms[name].value = screenColor(palette[name]);
    }
  }

  setGridVisible(on: boolean): void {
    this.uniforms.grid.value = Number(on);
  }

  prepare(camera: PerspectiveCamera, hasShadows: boolean): void {
    const { material } = this.mesh;
    this.uniforms.unproject.value.copy(camera.projectionMatrixInverse);
    this.uniforms.eye.value.copy(camera.position).sub(this.middle);
    // A changed define means compiling the shader again, so this happens only when shadows come or
    // go, and on the first call, when the define is still unset.
    if (material.defines.SHADOWED === hasShadows) return;
    material.defines.SHADOWED = hasShadows;
    material.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

/** The next length of 1, 2 or 5 times a power of ten. */
function roundLength(length: number): number {
  const power = 10 ** Math.floor(Math.log10(length));
  // A length of 30 gives 50; 60 is beyond 5 times 10, so the fallback gives 100.
  return power * ([1, 2, 5].find((factor) => factor * power >= length) ?? 10);
}
