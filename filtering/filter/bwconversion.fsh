// What the black-and-white shaders share.
#include <filter.fsh>

uniform sampler2D contrastAndStyleLookupTexture;
uniform sampler2D grainLookupTexture;  // a row of random greys for each level
uniform vec3 color;                    // of the glass in front of the lens
uniform float filterStrength;
uniform float grainStrength;

float grey(vec3 c) {
  float y = dot(c, vec3(0.42, 0.52, 0.06));
  float d = filterStrength * (dot(c, color) / 3.0 - y);
  // Bent towards black and white, or skies would have no more tones, and faces least of all.
  float room = d > 0.0 ? 0.25 * (1.0 - y) : y;
  return curve(contrastAndStyleLookupTexture, y + d * room / (room + 1.5 * abs(d) + 0.0001));
}

float remainder(float value) { return value - 1021.0 * floor((value + 0.5) / 1021.0); }

// Which of a row's 64 greys a pixel takes. Exact in 32-bit floats; a larger modulus is not.
float grain(vec2 pixel, float row) {
  float a = remainder(pixel.x + 277.0), b = remainder(pixel.y + 611.0);
  float s = remainder(a * a + b);
  s = remainder(s * s + a);
  s = remainder(s * s + b);
  float column = s - 64.0 * floor((s + 0.5) / 64.0);
  return texture2D(grainLookupTexture, vec2(column + 0.5, row + 0.5) / 256.0).a;
}
