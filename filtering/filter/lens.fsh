// A blurred picture read like a lens: bright spots open into discs, and the blur is twice as wide as the prepared one.
// With 9 reads fine foliage turns feathery.
uniform sampler2D blurredPreviewTexture;

vec3 spread(vec2 place, vec2 radius) {
  const mat2 kTurn = mat2(-0.737369, 0.675490, -0.675490, -0.737369);
  vec2 direction = vec2(1.0, 0.0);
  vec3 sum = vec3(0.0);
  float weights = 0.0;
  for (int i = 0; i < 13; i++) {
    vec3 c = texture2D(blurredPreviewTexture, place + radius * sqrt(float(i) / 12.0) * direction).rgb;
    float top = largest(c), weight = 1.0 + 2.0 * top * top * top * top;
    sum += weight * c;
    weights += weight;
    direction = kTurn * direction;
  }
  return undarkened(sum / weights);
}
