#include <bwconversion.fsh>

// As on screen, with a finer grain from more neighbours.
void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  float y = grey(source.rgb);
  if (grainStrength > 0.0) {
    float row = floor(255.0 * y + 0.5);
    vec2 p = floor(imageCoord * sourceSize);
    float sides = grain(p + vec2(1.0, 0.0), row) + grain(p + vec2(0.0, 1.0), row) + grain(p - vec2(1.0, 0.0), row) +
                  grain(p - vec2(0.0, 1.0), row);
    float corners = grain(p + vec2(1.0, 1.0), row) + grain(p + vec2(-1.0, 1.0), row) +
                    grain(p + vec2(1.0, -1.0), row) + grain(p + vec2(-1.0, -1.0), row);
    float e = (4.0 * grain(p, row) + 2.0 * sides + corners) / 16.0 - row / 255.0;
    y += grainStrength * 0.75 * e / (1.0 + 3.0 * abs(e));
  }
  gl_FragColor = vec4(vec3(y), source.a);
}
