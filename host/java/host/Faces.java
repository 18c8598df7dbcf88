package host;

import android.graphics.Bitmap;
import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.geom.Ellipse2D;
import java.awt.geom.Rectangle2D;
import java.awt.image.BufferedImage;
import java.nio.ByteBuffer;
import java.util.List;

/** The faces of an edit list that the editor acts on, to be drawn over the picture: boxes and landmarks. */
public final class Faces {
  /** In the landmarks. The list also holds faces of which the editor is less sure, and takes no notice of them. */
  private static final float LEAST_CONFIDENCE = 0.2f;

  private final List<Message> faces;

  public Faces(byte[] editList) {
    Message faceData = new Message(ByteBuffer.wrap(editList)).message(5).message(1);
    faces = faceData.messages(4);
    faces.removeIf(face -> !(Float.intBitsToFloat(face.number(12)) > LEAST_CONFIDENCE));
  }

  public int size() { return faces.size(); }

  Bitmap drawOver(Bitmap picture) {
    BufferedImage image = PictureFiles.toImage(picture);
    Graphics2D graphics = image.createGraphics();
    graphics.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
    for (Message face : faces) {
      Graphics2D scaled = (Graphics2D) graphics.create();
      scaled.scale(image.getWidth() / (double) face.number(3), image.getHeight() / (double) face.number(4));
      scaled.setStroke(new BasicStroke(2));
      drawBox(scaled, face.message(2), Color.YELLOW);
      drawBox(scaled, face.message(1), Color.WHITE);
      drawLandmarks(scaled, face.messages(5), Color.GREEN);
      drawLandmarks(scaled, face.messages(6), Color.CYAN);
      scaled.dispose();
    }
    graphics.dispose();
    return PictureFiles.toBitmap(image);
  }

  private static void drawBox(Graphics2D graphics, Message box, Color color) {
    Message from = box.message(1), to = box.message(2);
    graphics.setColor(color);
    graphics.draw(new Rectangle2D.Double(from.number(1), from.number(2), to.number(1) - from.number(1),
                                         to.number(2) - from.number(2)));
  }

  private static void drawLandmarks(Graphics2D graphics, List<Message> landmarks, Color color) {
    graphics.setColor(color);
    for (Message landmark : landmarks) {
      Message position = landmark.message(1);
      graphics.fill(new Ellipse2D.Double(position.number(1) - 2.5, position.number(2) - 2.5, 5, 5));
    }
  }
}
