#include <filter.fsh>

// The artwork is coded: green is the distance to the photo's edge (0.5 on it, more inside), red the tone of the border,
// blue how much of the photo shows. So the edge is crisp at any size, and where two parts of a ragged edge are faded
// into each other, one edge flows into the other. An ordinary grey frame, white inside, works too.
uniform sampler2D frameTexture;
uniform sampler2D styleTexture;
uniform vec4 frameShiftAndScale;        // offset and scale of the artwork on the picture
uniform vec4 frameShiftOffsetAndScale;  // the same with the frame's width
uniform vec4 frameTextureFlip;          // the artwork's first and last coordinates
uniform vec2 frameColorInverter;        // offset and scale of the border's tone: inverted or not
uniform float styleStrength;

void main() {
  vec4 source = texture2D(sourceTexture, textureCoord);
  vec2 outer = (imageCoord + frameShiftAndScale.xy) * frameShiftAndScale.zw;
  vec2 place = (imageCoord + frameShiftOffsetAndScale.xy) * frameShiftOffsetAndScale.zw;
  // Slim frames would vanish at small widths.
  if (frameShiftOffsetAndScale.z < frameShiftAndScale.z) place = mix(outer, place, 0.5);
  vec4 frame = texture2D(frameTexture, mix(frameTextureFlip.xy, frameTextureFlip.zw, place));
  float tone = frameColorInverter.x + frameColorInverter.y * frame.r;
  vec3 styled = texture2D(styleTexture, vec2((510.0 * tone + 0.5) / 512.0, 0.5)).rgb;
  vec3 border = mix(vec3(tone), styled, styleStrength);
  gl_FragColor = vec4(mix(border, source.rgb, smoothstep(0.49, 0.51, frame.g) * frame.b), source.a);
}
