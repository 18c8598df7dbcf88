// What the looks of film and old prints share.

float noise() {
  return fract(52.9829189 * fract(dot(floor(imageCoord * sourceSize), vec2(0.06711056, 0.00583715))));
}

// Hides bands in skies. Not more than 0.6 of a level: rounding in the texture units would then change bytes.
vec3 dithered(vec3 c) { return c + (noise() - 0.5) * 0.6 / 255.0; }

// Full colours are pushed less, so they don't clip.
vec3 saturated(vec3 c, float s) {
  float light = dot(c, kLuma);
  float k = min(s, 1.0) + max(s - 1.0, 0.0) * (1.0 - (largest(c) - smallest(c)));
  return clamp(light + (c - light) * k, 0.0, 1.0);
}

// The blurred picture lights its surroundings; the power keeps shadows deep and clouds readable.
vec3 glowing(vec3 c, vec3 blurred, float strength) {
  return mix(c, pow(1.0 - (1.0 - c) * (1.0 - blurred), vec3(1.9)), strength);
}
