package host;

/** Something that the person at the keyboard can put right; the message says how. */
final class Misuse extends RuntimeException {
  private static final long serialVersionUID = 1;

  Misuse(String message) { super(message); }
}
