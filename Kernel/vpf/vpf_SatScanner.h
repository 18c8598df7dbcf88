#pragma once

#include "ebs_FloatArr.h"
#include "vde_PatchWalk.h"
#include "vde_ScaledImage.h"
#include "vpf_Window.h"

#include <vector>

class vpf_Feature;
class vpf_RollEstimator;

// Moves a window over a grey image, scale by scale, and lets features judge what it shows. At scale s a pixel of the
// work image stands for s pixels of the region that is searched, so that faces of any size come to fit the window.
// Positions in the region and in the work image differ by the scale and by the border around the latter.
class vpf_SatScanner : public ebs_Object
{
    K_OBJECT( vpf_SatScanner )
    void fields( ebs_Fields& f ) override;
    void reset() override { workE.clear(); }

    void assign( const eim_ByteImage& imageA, const ets_IntRect& regionA ) const // goes to the smallest scale
    {
        assign( imageA, regionA, minScale );
    }
    void assign( const eim_ByteImage& imageA, const ets_IntRect& regionA, float scaleA ) const;
    bool nextScale() const;               // false at the last one
    bool goToScale( float scaleA ) const; // false beyond the last; never back to a smaller one
    std::vector<float> scales( int32 widthA, int32 heightA ) const; // for a region of that size

    // From row to row, as far as the window lies within the work image, or within a part of it until the next scale.
    // False at the end.
    void setScanRect( const ets_IntRect& rectA ) const { workE->walk.setRegion( rectA ); }
    void resetPosition() const { workE->walk.goToStart(); }
    bool nextPosition( int32 stepA ) const { return workE->walk.next( stepA ); }
    // In the work image; only while all of it is scanned.
    bool goTo( int32 xA, int32 yA ) const { return workE->walk.goTo( xA, yA, record() ); }
    bool goToPos( const ets_Float3DVec& posA ) const; // x and y in the region, and the scale
    int32 scanArea() const;                           // the number of positions
    ets_Float3DVec currentUls() const;                // the corner of the window in the region, and the scale
    void toWorkPosition( const ets_Float2DVec& posA, int32& xA, int32& yA ) const;

    const eim_ByteImage& workImage() const { return workE->scaled.image(); }
    const uint8* pixels() const { return workImage().row( place().y ) + place().x; } // of the window

    // What a feature says about the window; -1 when the pixels differ too little, which is told by the squared product
    // of their number and their standard deviation.
    float activityAt( const vpf_Feature& featureA, float minVarA ) const;
    // Goes to all positions and calls foundA( number, activity ) for each feature at each of them.
    using Features = std::vector<const vpf_Feature*>;
    template<class Found>
    void scan( const Features& featuresA, float minVarA, const Found& foundA ) const
    {
        resetPosition();
        for( bool isWithin = scanArea() > 0; isWithin; isWithin = nextPosition( 1 ) )
        {
            const float* const activities = rowActivities( featuresA, minVarA );
            const size_t columns = size_t( workE->walk.columns() ), count = featuresA.size();
            for( size_t x = 0; x < columns; ++x, workE->walk.goRight() )
                for( size_t number = 0; number < count; ++number )
                    foundA( number, activities[number * columns + x] );
        }
    }

    // The roll of what the window shows there, in degrees.
    float angDeg( const vpf_RollEstimator& estimatorA, int32 xA, int32 yA, float rollMidDegA, float rollRangeDegA,
                  float* activityA ) const;

    int32 patchWidth = 24; // the window
    int32 patchHeight = 24;
    float minScale = 1;
    float maxScale = 6; // below 0 only the image limits it
    float scaleStep = 1.1f;
    int32 borderWidth = 0;
    int32 borderHeight = 0;

private:
    struct Work
    {
        vde_ScaledImage scaled;
        eim_IntImage sums; // over the work image and over its squares
        eim_IntImage squares;
        ebs_FloatArr invDevs; // of a row of windows
        ebs_FloatArr activities;
        vde_PatchWalk walk;
    };
    vde_ScaledImage::Settings scalesFrom( float scaleA ) const;
    void createTables() const;
    const ets_Int2DVec& place() const { return workE->walk.place(); }
    const float* rowActivities( const Features& featuresA, float minVarA ) const; // one row behind the other
    vpf_Window window( int32 xA, int32 yA ) const;

    ebs_State<Work> workE;
};
