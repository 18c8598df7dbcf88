#include <filter.fsh>
#include <lens.fsh>

uniform sampler2D curveTexture;
uniform vec2 center;
uniform vec2 direction;  // cosine and sine of the band's angle
uniform vec2 innerRadius;
uniform vec2 outerRadius;
uniform float transition;
uniform float ellipse;  // 0: a band
uniform float saturation;

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec3 c = source.rgb;
  vec2 stretch = sourceSize / max(sourceSize.x, sourceSize.y);
  vec2 q = (imageCoord - center) * stretch;
  q = vec2(dot(q, direction), dot(q, vec2(-direction.y, direction.x)));
  float f = (abs(q.y) - innerRadius.y) / transition;
  if (ellipse > 0.0) {
    float a = length(q / innerRadius), b = length(q / outerRadius);
    f = (a - 1.0) * b / max(a - b, 0.0001);
  }
  f = clamp(f, 0.0, 4.0);
  // The blur goes on growing after the mix is full: a mix alone looks like a double picture.
  if (f > 0.0) c = mix(c, spread(imageCoord, 0.0025 * f / stretch), smoothstep(0.0, 1.0, f));
  float light = dot(c, kLuma);
  c = clamp(light + (c - light) * saturation, 0.0, 1.0);
  gl_FragColor = vec4(curve(curveTexture, c), source.a);
}
