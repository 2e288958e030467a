/*
 * Builds the GLSL text of one vertex and one fragment program, which defines such as LINE, CAPS,
 * GHOST or CASTING narrow down to a pass. The vertex stage finds its row in the look table by slot
 * plus instance number, cuts, then turns and shifts the point, and shades it. Cutting comes first
 * because LOW and HIGH are given for the element at rest. The table's later texels are read only
 * if paint.z is above 0, as they may hold old values otherwise. An opacity of 0.5 in a pass for
 * 0.9995 to 2 sends the vertex to (2, 2, 2), outside the clip volume.
 */
import { lookTableShader } from './look-table';
import { sunShader } from './sun';

// Colours are worked on as they are written, not as amounts of light. That spares a conversion at every pixel, and
// a face in full sun has just the colour of its profile.

const varyings = /* glsl */ `
  varying vec4 vShaded;
  #ifdef LINE
    varying vec3 vOverBowl;
    varying float vDepth;
    varying float vRoomy;
  #endif
  #ifdef SHADOWED
    varying vec3 vSunlight;
    varying vec3 vFromSun;
  #endif
  #ifdef CUT
    varying vec3 vAboveLow;
    varying vec3 vBelowHigh;
  #endif
  #ifdef MAPPED
    varying vec3 vMap;
  #endif
`;

/** Places, cuts and lights a vertex by the look of its element. */
export const elementVertexShader = /* glsl */ `
  attribute vec4 facing; // the normal, and whether the face is seen from both sides
  attribute vec4 ownColor;
  attribute float slot;
  attribute float edgeSpacing;
  uniform vec2 opacities;
  uniform vec3 toSun;
  uniform mat4 sunFromView;
  uniform float sunTexel;
  uniform vec3 ghostTint;
  uniform vec3 ghostInk;
  uniform float pixelsAtOneMetre;
  ${lookTableShader}
  ${varyings}
  #include <clipping_planes_pars_vertex>

  const vec3 fromSky = vec3(0.83, 0.85, 0.89);
  const vec3 fromGround = vec3(0.58, 0.57, 0.55);
  const vec3 fromSun = vec3(0.26, 0.23, 0.17);

  vec3 turned(vec3 v, float cosine, float sine) {
    return vec3(cosine * v.x + sine * v.z, v.y, cosine * v.z - sine * v.x);
  }

  float greyness(vec3 c) {
    return 1.0 - smoothstep(0.1, 0.4, max(c.r, max(c.g, c.b)) - min(c.r, min(c.g, c.b)));
  }

  void main() {
    int number = int(slot) + gl_InstanceID;
    vec4 paint = texelOf(number, PAINT);
    bool isOwn = paint.x < 0.0;
    int hex = int(paint.x);
    // A touch of haze takes the glare from the pure colours of many models, so that those of the work stand out.
    vec3 color = isOwn ? mix(ownColor.rgb, vec3(0.85), 0.1) : vec3(hex >> 16, (hex >> 8) & 255, hex & 255) / 255.0;
    float opacity = isOwn ? paint.y * ownColor.a : paint.y;
    vec3 point = position;
    vec3 normal = facing.xyz;

    #ifdef CUT
      vAboveLow = vBelowHigh = vec3(1.0);
    #endif
    if (paint.z > 0.0) {
      vec4 motion = texelOf(number, MOTION);
      vec4 centre = texelOf(number, CENTRE);
      vec3 low = texelOf(number, LOW).xyz;
      vec3 high = texelOf(number, HIGH).xyz;
      if (centre.w > 0.0) point = clamp(point, low, high);
      #ifdef CUT
        else {
          vAboveLow = point - low;
          vBelowHigh = high - point;
        }
      #endif
      // The sine of a graphics card is too rough to leave in place what is not turned.
      float cosine = motion.w == 0.0 ? 1.0 : cos(motion.w);
      float sine = motion.w == 0.0 ? 0.0 : sin(motion.w);
      point = centre.xyz + motion.xyz + turned(point - centre.xyz, cosine, sine);
      normal = turned(normal, cosine, sine);
    }

    vec4 mvPosition = modelViewMatrix * vec4(point, 1.0);
    #include <clipping_planes_vertex>

    #ifdef CASTING
      gl_Position = projectionMatrix * mvPosition;
    #else
      // Where faces of two elements lie in one plane, the slimmer element wins instead of both flickering.
      float nearer = 2e-5 * clamp(6.0 - log2(paint.w + 0.01), 0.0, 10.0);
      #if defined(LINE)
        nearer += 1e-4;
      #elif defined(CAPS)
        nearer += 3e-5; // The floor inside a cut wall wins over the slab on which it stands.
      #endif
      gl_Position = projectionMatrix * vec4(mvPosition.xyz * (1.0 - nearer), 1.0);

      #if defined(LINE)
        // Each vertex has a place of its own in a bowl, none close to another. Between two of them a line runs above the
        // bowl, beyond them below.
        vec2 place = vec2(ivec2(gl_VertexID) * ivec2(uvec2(0xc13fa9a9u, 0x91e10da5u))) / 2147483648.0;
        vOverBowl = vec3(place, dot(place, place));
        vDepth = -mvPosition.z;

        // Lines that are only a few pixels apart would drown the colour between them, and shimmer.
        float roomy = smoothstep(1.0, 7.0, edgeSpacing * pixelsAtOneMetre / max(-mvPosition.z, 1e-3));
        vRoomy = roomy;
        #ifdef GHOST_EDGES
          vShaded = vec4(mix(color, ghostInk, greyness(color)), min(opacity * 4.0, 0.6) * mix(0.3, 1.0, roomy));
        #else
          vShaded = vec4(color * mix(0.85, 0.5, roomy), mix(0.4, 0.8, roomy));
        #endif
      #elif defined(CAPS)
        // As bright as a face in the sun, and the same all over, so that the hollow is taken for a cut face.
        vShaded = vec4(color, opacity);
      #else
        vec3 viewNormal = mat3(viewMatrix) * normal;
        float outwards = facing.w > 0.0 && dot(viewNormal, mvPosition.xyz) > 0.0 ? -1.0 : 1.0;
        normal *= outwards;
        // Only the near side of a solid is drawn, so it is given some of the cover of the far side.
        float cover = mix(opacity, opacity * (2.0 - opacity), 0.5);
        #if defined(GHOST) || defined(HINT)
          // Through so little cover, only a strong difference between the faces still shows a form.
          color = mix(color, ghostTint, greyness(color)) * (0.75 + 0.55 * dot(normal, toSun));
          cover = opacity * 1.7;
        #endif
        #ifdef HINT
          cover = opacity * 0.3;
        #endif
        vec3 sunlight = color * fromSun * max(dot(normal, toSun), 0.0);
        vShaded = vec4(color * (mix(fromGround, fromSky, 0.5 + 0.5 * normal.y) + 0.06 * normal.z), cover);
        #ifdef SHADOWED
          vSunlight = sunlight;
          vFromSun = (sunFromView * vec4(mvPosition.xyz + viewNormal * outwards * sunTexel * 2.0, 1.0)).xyz;
        #else
          vShaded.rgb += sunlight;
        #endif
      #endif
      #ifdef MAPPED
        vMap = vec3(uv, isOwn);
      #endif
    #endif

    // The parts of a split element share their triangles, but not their pass.
    if (opacity <= opacities.x || opacity > opacities.y) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
  }
`;

/**
 * Discards what is cut off or a stray line tip, then adds sun and picture to the interpolated
 * colour. Blocks keep 1 in both cut distances, so only other shapes lose pixels here. On a level
 * line ten pixels long, the height over the bowl is 5 * 5 = 25 in the middle, 0 at an end and -1 *
 * 11 = -11 one pixel beyond it, where anything up to 0.5 counts as a tip. With vRoomy at 0 every
 * tip goes; at 1 only those with a steepness of 3 or more. A repainted element has vMap.z = 0,
 * which turns its texel white.
 */
export const elementFragmentShader = /* glsl */ `
  uniform sampler2D map;
  #ifdef LINE
    uniform float pixelsAtOneMetre;
  #endif
  ${varyings}
  ${sunShader}
  #include <clipping_planes_pars_fragment>

  void main() {
    #include <clipping_planes_fragment>
    #ifdef CUT
      if (any(lessThan(min(vAboveLow, vBelowHigh), vec3(0.0)))) discard;
    #endif
    #ifdef LINE
      // The depth of a line is carried on beyond its ends. One that points at the camera, and covers less than a pixel,
      // would thus be seen through the wall before it. Its height over the bowl is the way to one end times that to the
      // other, here in pixels. A curve consists of short lines, so their tips are only left out where they are steep, or
      // so close to others that none would be missed.
      vec2 perPixel = vec2(length(dFdx(vOverBowl.xy)), length(dFdy(vOverBowl.xy)));
      float height = vOverBowl.z - dot(vOverBowl.xy, vOverBowl.xy);
      vec2 steepness = vec2(dFdx(vDepth), dFdy(vDepth)) * pixelsAtOneMetre / vDepth;
      bool isTip = height <= 0.5 * dot(perPixel, perPixel);
      if (isTip && dot(steepness, steepness) >= 9.0 * vRoomy || perPixel == vec2(0.0)) discard;
    #endif
    vec4 color = vShaded;
    #ifdef SHADOWED
      color.rgb += vSunlight * sunlit(vFromSun, 1.0);
    #endif
    #ifdef MAPPED
      vec4 texel = mix(vec4(1.0), sRGBTransferOETF(texture2D(map, vMap.xy)), vMap.z);
      if (texel.a < 0.1) discard;
      color *= texel;
    #endif
    gl_FragColor = color;
  }
`;
