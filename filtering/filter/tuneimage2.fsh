#include <filter.fsh>
#include <structure.fsh>

uniform sampler2D blurredPreviewTexture;               // AntBlurTuneImageFilter
uniform sampler2D contrastAndBrightnessLookupTexture;  // brightness, contrast and white balance
uniform float smartContrast;
uniform float shadows;
uniform float highlights;
uniform float saturation;

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb;
  float tone = mean(c), base = level(tone), texture = core(tone - base);

  // The surroundings are a negative of the light: they open shadows, hold skies and bring out texture. For negative
  // settings their common part serves as a positive: deeper and calmer.
  vec4 around = texture2D(blurredPreviewTexture, imageCoord);
  vec3 q = smartContrast < 0.0 ? vec3(around.a) : around.rgb;
  float n = mean(q);
  vec3 k = 2.0 * mix(vec3(n), q, 0.6) - 1.0;
  vec3 e = mix(1.6 * c, 1.8 * (1.0 - c), step(0.0, k));
  c += abs(smartContrast) *
       (k * e * c * (1.0 - c) + 0.85 * texture * (1.0 + 1.4 * (2.0 * n - 1.0) * (1.0 - 2.0 * base)));
  c = clamp(c, 0.0, 1.0);

  // Steered by the neighbourhood's tone, so that texture inside shadows and clouds stays; whites stay white.
  float shade = 1.0 - base;
  c = lift(c, exp2(1.9 * shadows * shade * shade * shade + 1.5 * highlights * base * base * base));
  c = curve(contrastAndBrightnessLookupTexture, c);

  // Pale colours gain most, full ones nothing, and no channel clips.
  float light = dot(c, kLuma);
  vec3 d = c - light;
  float more = saturation - 1.0;
  if (more > 0.0) {
    float room = max(min(light / max(-smallest(d), 0.001), (1.0 - light) / max(largest(d), 0.001)) - 1.0, 0.0);
    c = light + d * (1.0 + more * room / (room + more));
  } else {
    c = light + d * saturation;
  }
  gl_FragColor = vec4(c, source.a);
}
