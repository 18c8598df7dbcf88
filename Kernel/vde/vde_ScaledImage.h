#pragma once

#include "ebs_ShortArr.h"
#include "eim_ByteImage.h"
#include "ets_Float3DVec.h"

#include <vector>

// A grey image at growing scales, for detectors that look for objects of any size with a window of a fixed one: at
// scale s a pixel of the work image stands for s pixels of the source. The work image has a border, so that objects at
// the edge of the source are found.
class vde_ScaledImage
{
public:
    struct Settings
    {
        float minScale;
        float maxScale; // below 0 only the size of the image limits it
        float scaleStep;
        int32 borderWidth;
        int32 borderHeight; // below 32
        uint8 border;       // the value of its pixels
        int32 leastWidth;   // of the source, as seen at the largest scale
        int32 leastHeight;
        float softening = 0;   // of the border, if it is not of one value: see eim_softenBorder()
        bool enlarges = false; // the source, for scales from leastScale up to 1
    };
    static constexpr float leastScale = 0.2f;

    eim_ByteImage source; // to be filled first; its size follows the scale

    // Those that a source of that size is shown at.
    static std::vector<float> scales( const Settings& settingsA, int32 widthA, int32 heightA,
                                      const ebs_ClassId& classIdA );
    // Begins at the smallest scale, even if that is too large. Messages name the class that asks.
    void start( const Settings& settingsA, const ebs_ClassId& classIdA );
    bool next();               // false at the last scale
    bool goTo( float scaleA ); // false beyond the last; never back to a smaller one

    float scale() const { return scaleE; }
    const eim_ByteImage& image() const { return imageE; }
    ets_Float3DVec sourceUls( int32 xA, int32 yA ) const;      // where a pixel lies in the source, and the scale
    ets_Int2DVec position( const ets_Float2DVec& vecA ) const; // the nearest pixel to a place in the source
    void free();

private:
    void create();

    Settings settingsE = {};
    const ebs_ClassId* classIdE = nullptr;
    eim_ByteImage imageE;
    ebs_ShortArr rowBufE;
    int32 octaveE = 0; // how often the source was halved; below 0, doubled
    float scaleE = 1;
    float scaleLimitE = 0;
};
