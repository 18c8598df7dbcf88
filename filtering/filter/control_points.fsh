#include <filter.fsh>

// Each point's weight falls with the distance from it and with the difference to the colour under it.
const int kPoints = 8;
uniform float pointCount;
uniform vec2 center[kPoints];       // in units of the longer side, as all lengths
uniform float diameter[kPoints];
uniform vec3 reference[kPoints];    // the colour under the point, as in difference()
uniform mat3 colour[kPoints];       // what becomes of a colour: power( colour * c + offset, exponent )
uniform float offset[kPoints];
uniform float exponent[kPoints];
uniform float mask[kPoints];        // shows the point's weight in red instead

vec3 difference(vec3 c) {
  return vec3(dot(c, vec3(0.299, 0.587, 0.144)) * 84.84, dot(c, vec3(-0.169, -0.331, 0.5)) * 339.36,
              dot(c, vec3(0.5, -0.419, -0.081)) * 169.68);
}

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb, place = difference(c);
  vec2 position = imageCoord * sourceSize / max(sourceSize.x, sourceSize.y);
  vec4 sum = 0.04 * vec4(c, 1.0);  // the photo itself, where no point is near
  for (int i = 0; i < kPoints; ++i) {
    if (float(i) >= pointCount) break;
    float weight = exp2(-0.125 * (distance(center[i], position) / diameter[i] + distance(reference[i], place)));
    vec3 changed = pow(max(colour[i] * c + offset[i], 0.0), vec3(exponent[i]));
    sum += weight * vec4(mask[i] > 0.0 ? vec3(1.0, 0.0, 0.0) : changed, 1.0);
  }
  gl_FragColor = vec4(sum.rgb / sum.a, source.a);
}
