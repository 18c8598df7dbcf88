#include <bwconversion.fsh>

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  float y = grey(source.rgb);
  if (grainStrength > 0.0) {
    // Softened by its neighbours, all with this pixel's grey, so the photo stays sharp.
    float row = floor(255.0 * y + 0.5);
    vec2 p = floor(imageCoord * sourceSize);
    float right = grain(p + vec2(1.0, 0.0), row), below = grain(p + vec2(0.0, 1.0), row);
    float e = (2.0 * grain(p, row) + right + below) / 4.0 - row / 255.0;
    y += grainStrength * e / (1.0 + 6.0 * abs(e));
  }
  gl_FragColor = vec4(vec3(y), source.a);
}
