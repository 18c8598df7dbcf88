#include <filter.fsh>
#include <lens.fsh>

uniform sampler2D contrastTexture;  // row: strength
uniform vec2 center;
uniform float size;           // 0 to 1
uniform float blur;           // 0 to 1
uniform float blurStrength;   // a soft glow or a lens blur
uniform float outerDarkness;  // stops
uniform float innerLight;
uniform float innerContrast;

float contrasted(float value, float strength) {
  return texture2D(contrastTexture, vec2(255.0 * value + 0.5, 255.0 * strength + 0.5) / 256.0).a;
}

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb;
  // Not divided by the size alone: the smallest would leave a bright dot.
  float d = length((imageCoord - center) * sourceSize) / (length(sourceSize) * (0.15 + 0.85 * size));

  if (blur > 0.0) {
    vec2 radius = 0.014 * blur * smoothstep(0.12, 1.15, d) * max(sourceSize.x, sourceSize.y) / sourceSize;
    float sharp = 1.0 - blur;
    c = mix(c, spread(imageCoord, radius),
            blurStrength * (1.0 - sharp * sharp * sharp * sharp) * smoothstep(0.12, 0.45, d));
  }
  c = clamp(c, 0.0, 1.0);  // a power of a value just outside gives coloured specks

  // A power alone leaves white skies white, a factor alone looks grey.
  float e = 1.5 * outerDarkness / (1.0 + 0.25 * abs(outerDarkness)) * smoothstep(0.15, 0.95, d);
  c = e > 0.0 ? pow(c, vec3(1.0 + 0.45 * e)) * exp2(-0.33 * e) : lift(c, exp2(-e));
  float inside = 1.0 - smoothstep(0.0, 0.7, d);
  c = lift(c, exp2(1.5 * innerLight * inside));
  float strength = innerContrast * inside;  // the brightened centre keeps its contrast
  c = vec3(contrasted(c.r, strength), contrasted(c.g, strength), contrasted(c.b, strength));
  gl_FragColor = vec4(c, source.a);
}
