#include <filter.fsh>
#include <lens.fsh>

uniform sampler2D contrastLookup;  // row: strength
uniform vec2 imageSizeDividedBy100;
uniform float largerDimensionDividedBy100;
uniform vec2 midPoint;
uniform float centerSize;      // 0 to 0.5
uniform float distanceFactor;  // makes the distance to a corner 1, in units of the centre's size
uniform float blurStrength;    // 1.15: none
uniform float filterStrength;  // a soft glow or a lens blur
uniform float outerBrightnessExp;
uniform float innerBrightness;
uniform float innerBrightnessExp;

float contrasted(float value, float strength) {
  return texture2D(contrastLookup, vec2(255.0 * value + 0.5, 255.0 * strength + 0.5) / 256.0).a;
}

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb;
  float size = 2.0 * centerSize;
  // Not divided by the size alone: the smallest would leave a bright dot.
  float d = length((imageCoord - midPoint) * imageSizeDividedBy100) * distanceFactor * 175.0 * size /
            (0.15 + 0.85 * size);

  float blur = clamp(1.15 - blurStrength, 0.0, 1.0);
  if (blur > 0.0) {
    vec2 radius = 0.014 * blur * smoothstep(0.12, 1.15, d) * largerDimensionDividedBy100 / imageSizeDividedBy100;
    float sharp = 1.0 - blur;
    c = mix(c, spread(imageCoord, radius),
            filterStrength * (1.0 - sharp * sharp * sharp * sharp) * smoothstep(0.12, 0.45, d));
  }
  c = clamp(c, 0.0, 1.0);  // a power of a value just outside gives coloured specks

  // A power alone leaves white skies white, a factor alone looks grey.
  float darkness = log2(outerBrightnessExp);
  float e = 1.5 * darkness / (1.0 + 0.25 * abs(darkness)) * smoothstep(0.15, 0.95, d);
  c = e > 0.0 ? pow(c, vec3(1.0 + 0.45 * e)) * exp2(-0.33 * e) : lift(c, exp2(-e));
  float inside = 1.0 - smoothstep(0.0, 0.7, d);
  c = lift(c, pow(innerBrightnessExp, -1.5 * inside));
  float strength = abs(innerBrightness) * inside;  // the brightened centre keeps its contrast
  c = vec3(contrasted(c.r, strength), contrasted(c.g, strength), contrasted(c.b, strength));
  gl_FragColor = vec4(c, source.a);
}
