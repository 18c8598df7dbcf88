// What the shader of every filter starts with.
precision highp float;

uniform lowp sampler2D sourceTexture;  // the part that is drawn; its neighbours are other textures
uniform vec2 sourceSize;               // of the whole picture, in pixels

varying vec2 textureCoord;  // in sourceTexture
varying vec2 imageCoord;    // in the whole picture, where all other textures are read

const vec3 kLuma = vec3(0.299, 0.587, 0.114);

float mean(vec3 c) { return (c.r + c.g + c.b) / 3.0; }
float largest(vec3 c) { return max(c.r, max(c.g, c.b)); }
float smallest(vec3 c) { return min(c.r, min(c.g, c.b)); }

// Brightens for g > 1, darkens for g < 1, keeps 0 and 1, and never has an endless slope at black as a power has.
vec3 lift(vec3 c, float g) { return c * g / (1.0 + (g - 1.0) * c); }
float lift(float c, float g) { return c * g / (1.0 + (g - 1.0) * c); }

// A curve of 512 texels, level i at texel 2i.
float curve(sampler2D texture, float value) { return texture2D(texture, vec2((510.0 * value + 0.5) / 512.0, 0.5)).r; }
vec3 curve(sampler2D texture, vec3 c) {
  return vec3(texture2D(texture, vec2((510.0 * c.r + 0.5) / 512.0, 0.5)).r,
              texture2D(texture, vec2((510.0 * c.g + 0.5) / 512.0, 0.5)).g,
              texture2D(texture, vec2((510.0 * c.b + 0.5) / 512.0, 0.5)).b);
}

// The integer blurs darken by four levels.
vec3 undarkened(vec3 blurred) { return blurred + min(blurred, 4.0 / 255.0); }

// A look's saturation, held back on skin: it would turn grey or orange. What is to be grey altogether stays so.
float heldBack(float saturation, float skin) { return mix(saturation, 1.0, 0.7 * skin * min(saturation, 1.0)); }
