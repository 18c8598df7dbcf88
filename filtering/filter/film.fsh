#include <filter.fsh>
#include <print.fsh>

uniform sampler2D softTexture;  // sharp in the middle, soft towards the corners; transparent where there is skin
uniform sampler2D haloTexture;  // softer still
uniform sampler2D curveTexture;
uniform float saturation;
uniform float glow;
uniform float vignette;

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb;
  vec2 stretch = sourceSize / max(sourceSize.x, sourceSize.y);
  vec2 p = (imageCoord - 0.5) * stretch;
  float r = dot(p, p) / (0.25 * dot(stretch, stretch));  // 0 in the middle, 1 in the corners

  if (glow > 0.0) {
    c = mix(c, undarkened(texture2D(softTexture, imageCoord).rgb), clamp(2.0 * (r - 0.1), 0.0, 1.0) * glow);
    // The reads start at another angle in each pixel: fixed ones leave ghost lines beside bright edges.
    vec3 sum = texture2D(haloTexture, imageCoord).rgb;
    for (int i = 0; i < 6; ++i) {
      float angle = (noise() + float(i)) * 1.0471976;
      sum += texture2D(haloTexture, imageCoord + 0.010 * vec2(cos(angle), sin(angle)) / stretch).rgb;
      angle += 0.5235988;
      sum += 0.7 * texture2D(haloTexture, imageCoord + 0.025 * vec2(cos(angle), sin(angle)) / stretch).rgb;
    }
    c = glowing(c, undarkened(sum / 11.2), glow);
  }

  // Corners and colours before the curve, as in a camera: the film's tones colour the dark corners, grey looks keep theirs.
  c *= 1.0 - 0.58 * vignette * r * (1.6 - 0.6 * r);
  c = saturated(c, heldBack(saturation, 1.0 - texture2D(softTexture, imageCoord).a));
  c = curve(curveTexture, c);
  gl_FragColor = vec4(dithered(c), source.a);
}
