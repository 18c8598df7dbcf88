package com.vendra.android.libraries.quillmark.core;

import android.graphics.Bitmap;
import com.vendra.android.libraries.quillmark.filterparameters.FilterParameter;

/** One edit of a chain, with a small picture of what it begins with, or null. */
public final class FilterChainNode {
  private final FilterParameter parameter;
  private final Bitmap previewLayer;
  private int previewLayerCalls;

  public FilterChainNode(FilterParameter parameter, Bitmap previewLayer) {
    this.parameter = parameter;
    this.previewLayer = previewLayer;
  }

  public FilterParameter getFilterParameter() { return parameter; }

  public Bitmap getPreviewLayer() {
    ++previewLayerCalls;
    return previewLayer;
  }

  public int getPreviewLayerCalls() { return previewLayerCalls; }
}
