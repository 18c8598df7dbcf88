// Places a piece of the picture in the target. Texture rectangles and positions are in pixels.
uniform highp vec4 sourceTextureRect;
uniform highp vec4 destinationRect;
uniform highp vec2 targetSize;
uniform highp vec2 sourceSize;
uniform highp mat3 transformMatrix;
uniform highp float flip;  // 1 on screen, whose rows run upward

attribute highp vec2 vertexPosition;

varying highp vec2 textureCoord;  // 0 to 1 in the piece that sourceTexture holds
varying highp vec2 imageCoord;    // 0 to 1 in the whole picture

void main() {
  textureCoord = vertexPosition / sourceTextureRect.zw;
  imageCoord = (sourceTextureRect.xy + vertexPosition) / sourceSize;
  vec2 p = (destinationRect.xy + textureCoord * destinationRect.zw) / targetSize * 2.0 - 1.0;
  p = (transformMatrix * vec3(p, 1.0)).xy;
  gl_Position = vec4(p.x, mix(p.y, -p.y, flip), 0.0, 1.0);
}
