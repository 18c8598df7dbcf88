#include "vpf_Feature.h"

#include "ebs_Fields.h"
#include "vpf_Sample.h"

#include <cmath>

void vpf_Feature::checkFits( int32 widthA, int32 heightA ) const
{
    if( patchWidth() > widthA || patchHeight() > heightA )
        ert_raiseError( "%s:\nthe patch of %s (%i x %i) is larger than the window (%i x %i)",
                        "void vpf_Feature::checkFits( int32 widthA, int32 heightA ) const", classId().name(),
                        patchWidth(), patchHeight(), widthA, heightA );
}

const egp_SpatialGraph& vpf_Feature::graph() const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s", "const egp_SpatialGraph& vpf_Feature::graph() const",
                    classId().name() );
}

float vpf_Feature::activity( const uint32*, int32, float ) const
{
    ert_raiseError( "%s:\nfunction is not implemented in '%s'",
                    "float vpf_Feature::activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const",
                    classId().name() );
}

void vpf_Feature::activities( const uint32* iPatchA, int32 iWidthA, const float* invDevsA, int32 countA,
                              float* activitiesA ) const
{
    for( int32 i = 0; i < countA; ++i )
        activitiesA[i] = invDevsA[i] > 0 ? activity( iPatchA + i, iWidthA, invDevsA[i] ) : -1;
}

float vpf_Feature::activity( const uint8* patchA, int32 imageWidthA ) const
{
    const int32 width = patchWidth(), height = patchHeight();
    uint32 sum = 0, squares = 0;
    for( int32 y = 0; y < height; ++y )
    {
        const uint8* const row = patchA + int64( y ) * imageWidthA;
        for( int32 x = 0; x < width; ++x )
        {
            sum += row[x];
            squares += row[x] * row[x];
        }
    }
    const float perPixel = float( 1.0 / ( int64( width ) * height ) );
    const float avg = float( sum ) * perPixel;
    const float dev = float( std::sqrt( double( float( squares ) * perPixel - avg * avg ) ) );
    return activity( patchA, imageWidthA, avg, dev > 0 ? float( 1.0 / dev ) : 0 );
}

float vpf_Feature::activity( const vpf_Sample& sampleA ) const
{
    if( sampleA.data.size() < int64( patchWidth() ) * patchHeight() )
        ert_raiseError( "%s:\nthe sample is smaller than the patch",
                        "float vpf_Feature::activity( const vpf_Sample& sampleA ) const" );
    return activity( sampleA.data.data(), patchWidth(), sampleA.avg, sampleA.invDev );
}

static void refuseTurn( const char* functionA, const vpf_Feature& featureA )
{
    ert_raiseError( "%s:\nFunction is not implemented in %s", functionA, featureA.classId().name() );
}
void vpf_Feature::rotateRight90()
{
    refuseTurn( "void vpf_Feature::rotateRight90()", *this );
}
void vpf_Feature::rotateLeft90()
{
    refuseTurn( "void vpf_Feature::rotateLeft90()", *this );
}
void vpf_Feature::mirrorX()
{
    refuseTurn( "void vpf_Feature::mirrorX()", *this );
}
void vpf_Feature::mirrorY()
{
    refuseTurn( "void vpf_Feature::mirrorY()", *this );
}

void vpf_PatchFeature::patchSize( int32 widthA, int32 heightA )
{
    patchWidthE = widthA;
    patchHeightE = heightA;
}
void vpf_PatchFeature::patchFields( ebs_Fields& f )
{
    f( "patch width =  ", patchWidthE );
    f( "patch height = ", patchHeightE );
    f.check( patchWidthE >= 0 && patchHeightE >= 0, "the patch is smaller than nothing" );
}
