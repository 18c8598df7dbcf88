package host;

import android.graphics.Bitmap;
import com.vendra.android.libraries.quillmark.core.FilterChain;
import java.awt.Color;
import java.awt.Font;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.image.BufferedImage;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.function.BiConsumer;

/** All filters and their styles on one photo, each with its name, to judge them side by side. */
final class Sheet {
  private static final int COLUMNS = 8, CELL = 240, LABEL = 20, GAP = 4;

  private final Engine engine;
  private final Bitmap photo;
  private final List<BufferedImage> pictures = new ArrayList<>();
  private final List<String> labels = new ArrayList<>();

  Sheet(Engine engine, Bitmap photo) {
    this.engine = engine;
    float factor = Math.min(1, 2f * CELL / Math.max(photo.getWidth(), photo.getHeight()));
    this.photo = engine.core.scaleImage(photo, Math.max(1, Math.round(photo.getWidth() * factor)),
                                        Math.max(1, Math.round(photo.getHeight() * factor)));
  }

  BufferedImage draw(BiConsumer<Integer, Integer> progress) {
    List<Edit> edits = new ArrayList<>();
    for (Effect effect : Effect.values()) {
      int styles = effect.styleKey < 0 ? 1 : (int) engine.core.getMaxValue(effect.type, effect.styleKey) + 1;
      for (int style = 0; style < styles; ++style) {
        edits.add(effect.styleKey < 0 ? Edit.parse(effect.title()) : new Edit(effect).with(effect.styleKey, style));
        labels.add(effect.title() + (effect.styleKey < 0 ? "" : " " + style));
      }
    }
    for (Edit edit : edits) {
      progress.accept(pictures.size(), edits.size());
      List<Edit> alone = Collections.singletonList(edit);
      pictures.add(PictureFiles.toImage(engine.render(photo, alone, new FilterChain(), Engine.PREVIEW)));
    }
    pictures.add(0, PictureFiles.toImage(photo));
    labels.add(0, "photo");
    return laidOut();
  }

  private BufferedImage laidOut() {
    int height = CELL * photo.getHeight() / Math.max(photo.getWidth(), photo.getHeight());
    int width = CELL * photo.getWidth() / Math.max(photo.getWidth(), photo.getHeight());
    int column = Math.max(width, 120) + GAP;  // names need as much beside tall photos
    int rows = (pictures.size() + COLUMNS - 1) / COLUMNS;
    BufferedImage sheet = new BufferedImage(COLUMNS * column + GAP, rows * (height + LABEL + GAP) + GAP,
                                            BufferedImage.TYPE_INT_RGB);
    Graphics2D graphics = sheet.createGraphics();
    graphics.setRenderingHint(RenderingHints.KEY_INTERPOLATION, RenderingHints.VALUE_INTERPOLATION_BILINEAR);
    graphics.setRenderingHint(RenderingHints.KEY_TEXT_ANTIALIASING, RenderingHints.VALUE_TEXT_ANTIALIAS_ON);
    graphics.setColor(Color.WHITE);
    graphics.fillRect(0, 0, sheet.getWidth(), sheet.getHeight());
    graphics.setColor(Color.BLACK);
    graphics.setFont(new Font(Font.SANS_SERIF, Font.PLAIN, 13));
    for (int i = 0; i < pictures.size(); ++i) {
      int x = GAP + i % COLUMNS * column, y = GAP + i / COLUMNS * (height + LABEL + GAP);
      graphics.drawString(labels.get(i), x, y + 14);
      graphics.drawImage(pictures.get(i), x, y + LABEL, width, height, null);
    }
    graphics.dispose();
    return sheet;
  }
}
