import {
  type Box3,
  type Camera,
  DepthTexture,
  LessEqualCompare,
  LinearFilter,
  type Material,
  Matrix4,
  OrthographicCamera,
  RedFormat,
  type Scene,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { castingLayer } from './passes';

const mapSize = 2048;

/** Left of the standard view, so that a building shows a lit and a shaded side, and its shadow falls beside it. */
const toSun = new Vector3(-45, 80, 50).normalize();

/** How a shader asks what share of the sun reaches a point. A wider spread gives a softer rim. */
export const sunShader = /* glsl */ `
  #ifdef SHADOWED
    uniform highp sampler2DShadow sunDepths;

    float sunlit(vec3 point, float spread) {
      point.z = min(point.z, 0.9999);
      vec3 a = vec3(0.9, 0.35, 0.0) * spread / ${mapSize}.0;
      vec3 b = vec3(-a.y, a.x, 0.0);
      return 0.25 * (texture(sunDepths, point + a) + texture(sunDepths, point - a)
        + texture(sunDepths, point + b) + texture(sunDepths, point - b));
    }
  #endif
`;

export type SunUniforms = Sun['uniforms'];

/** The light that casts shadows. What it sees is drawn when the elements change, not when the camera moves. */
export class Sun {
  private readonly target = newTarget();
  private readonly camera = new OrthographicCamera();
  readonly uniforms = {
    toSun: { value: toSun },
    sunDepths: { value: this.target.depthTexture },
    sunFromView: { value: new Matrix4() },
    /** The metres that one dot of the shadows covers. */
    sunTexel: { value: 0 },
  };

  constructor() {
    this.camera.layers.set(castingLayer);
  }

  /** Draws the shadows of all that lies in a box. */
  cast(renderer: WebGLRenderer, scene: Scene, material: Material, reach: Box3): void {
    this.aimAt(reach);
    scene.overrideMaterial = material;
    renderer.setRenderTarget(this.target);
    renderer.render(scene, this.camera);
    renderer.setRenderTarget(null);
    scene.overrideMaterial = null;
  }

  /** Tells the shaders how to get from the camera's view to the sun's. */
  lookFrom(viewer: Camera): void {
    const { projectionMatrix, matrixWorldInverse } = this.camera;
    const matrix = this.uniforms.sunFromView.value.makeScale(0.5, 0.5, 0.5).setPosition(0.5, 0.5, 0.5);
    matrix.multiply(projectionMatrix).multiply(matrixWorldInverse).multiply(viewer.matrixWorld);
  }

  dispose(): void {
    this.target.dispose();
  }

  private aimAt(reach: Box3): void {
    const { camera } = this;
    const centre = reach.getCenter(new Vector3());
    camera.position.copy(centre).add(toSun);
    camera.lookAt(centre);
    camera.updateMatrixWorld();
    const seen = reach.clone().applyMatrix4(camera.matrixWorldInverse);
    const { x, y } = seen.getSize(new Vector3());
    // The rim stays empty: all that lies beyond it is lit as the rim is.
    const { min, max } = seen.expandByScalar(0.01 * Math.max(x, y, 1));
    Object.assign(camera, { left: min.x, right: max.x, bottom: min.y, top: max.y, near: -max.z, far: -min.z });
    camera.updateProjectionMatrix();
    this.uniforms.sunTexel.value = Math.max(x, y) / mapSize;
  }
}

function newTarget(): WebGLRenderTarget {
  const depthTexture = new DepthTexture(mapSize, mapSize);
  depthTexture.compareFunction = LessEqualCompare;
  depthTexture.minFilter = depthTexture.magFilter = LinearFilter;
  return new WebGLRenderTarget(mapSize, mapSize, { depthTexture, format: RedFormat });
}
