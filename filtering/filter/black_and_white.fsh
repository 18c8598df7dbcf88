#include <filter.fsh>

uniform sampler2D curveTexture;
uniform sampler2D grainTexture;  // a row of random greys for each level
uniform vec3 color;              // of the glass in front of the lens
uniform float filterStrength;
uniform float grainStrength;
uniform float offscreen;

float remainder(float value) { return value - 1021.0 * floor((value + 0.5) / 1021.0); }

// Which of a row's 64 greys a pixel takes. Exact in 32-bit floats; a larger modulus is not.
float grain(vec2 pixel, float row) {
  float a = remainder(pixel.x + 277.0), b = remainder(pixel.y + 611.0);
  float s = remainder(a * a + b);
  s = remainder(s * s + a);
  s = remainder(s * s + b);
  float column = s - 64.0 * floor((s + 0.5) / 64.0);
  return texture2D(grainTexture, vec2(column + 0.5, row + 0.5) / 256.0).a;
}

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  float y = dot(source.rgb, vec3(0.42, 0.52, 0.06));
  float d = filterStrength * (dot(source.rgb, color) / 3.0 - y);
  // Bent towards black and white, or skies and light faces would have no more tones.
  float room = d > 0.0 ? 1.0 - y : y;
  y += d * room / (room + 1.5 * abs(d) + 0.0001);
  y = curve(curveTexture, y);

  if (grainStrength > 0.0) {
    // Softened by its neighbours, all with this pixel's grey, so the photo stays sharp.
    float row = floor(255.0 * y + 0.5);
    vec2 p = floor(imageCoord * sourceSize);
    float right = grain(p + vec2(1.0, 0.0), row), below = grain(p + vec2(0.0, 1.0), row);
    if (offscreen > 0.0) {
      float sides = right + below + grain(p - vec2(1.0, 0.0), row) + grain(p - vec2(0.0, 1.0), row);
      float corners = grain(p + vec2(1.0, 1.0), row) + grain(p + vec2(-1.0, 1.0), row) +
                      grain(p + vec2(1.0, -1.0), row) + grain(p + vec2(-1.0, -1.0), row);
      float e = (4.0 * grain(p, row) + 2.0 * sides + corners) / 16.0 - row / 255.0;
      y += grainStrength * 0.75 * e / (1.0 + 3.0 * abs(e));
    } else {
      float e = (2.0 * grain(p, row) + right + below) / 4.0 - row / 255.0;
      y += grainStrength * e / (1.0 + 6.0 * abs(e));
    }
  }
  gl_FragColor = vec4(vec3(y), source.a);
}
