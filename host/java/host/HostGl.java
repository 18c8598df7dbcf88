package host;

/** A GL context without a screen, as the app's GL thread would have one, and what is drawn on its "screen". */
public final class HostGl {
  static { System.load(System.getProperty("quillmark.hostgl")); }

  private HostGl() {}

  /** 0 when the machine has no GL. */
  public static native long createContext();
  /** 0 for none. */
  public static native boolean makeCurrent(long context);
  public static native long currentContext();
  public static native void destroyContext(long context);

  /** The oldest error that GL has noted, 0 for none. */
  public static native int takeError();
  /** Leaves one, as apps do. */
  public static native void makeError();

  /** Binds a framebuffer of that size, which stands for the screen. */
  public static native void bindTarget(int width, int height);
  /** RGBA, the top row first. */
  public static native byte[] readTarget(int width, int height);

  public static native int createTexture(int width, int height, byte[] rgba);
  public static native boolean isTexture(int texture);
  /** For fillTarget, which stands for what the host draws itself. */
  public static native int createProgram();
  /** With red. */
  public static native void fillTarget(int program);
  /** As a camera or a video gives it. */
  public static native int createExternalTexture(int width, int height, byte[] rgba);

  /** The log since the last call, each line as "priority tag text". */
  public static native String[] takeLog();
}
