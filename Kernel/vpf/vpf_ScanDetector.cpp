/*
 * Stores the settings of scanner and detector, and adds a last judgement on grey values: a patch
 * feature rates the hits of the base class again, and those it does not favour drop out. Without
 * such a feature the hits pass unchanged.
 */
#include "vpf_ScanDetector.h"

#include "ebs_Fields.h"
#include "vpf_Feature.h"

void vpf_Scanner::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    settingsFields( f, 103 );
}

void vpf_ScanDetector::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    settingsFields( f, 104, "bit feature =   " );
    f( "patch feature = ", patchFeature );
}

bool vpf_ScanDetector::convert( const ebs_Object& objectA )
{
    const auto* const detector = ebs_as<vbf_ScanDetector>( &objectA );
    if( !detector )
        return false;
    vbf_ScanSettings settings = detector->settings();
    settings.patchWidth = detector->patchWidth();
    settings.patchHeight = detector->patchHeight();
    setSettings( settings );
    patchFeature.release();
    return true;
}

void vpf_ScanDetector::judgeLast( const vbf_Scanner& scannerA, std::vector<Hit>& hitsA, Peak& peakA ) const
{
    if( !patchFeature || hitsA.empty() )
        return;
    const auto& feature = patchFeature.object<vpf_Feature>();
    feature.checkFits( scannerA.patchWidth, scannerA.patchHeight );
    const eim_ByteImage& image = scannerA.workImage();
    // Only the stage is kept: from here on the peak is that of the patch feature, also when all
    // hits drop out.
    peakA = Peak( peakA.stage );
    std::vector<Hit> left;
    for( const Hit& hit : hitsA )
    {
        const uint8* const patch = image.data() + hit.place;
        const float act = float( ebs_tanhHalf( feature.activity( patch, image.width() ) ) );
        peakA.add( act, hit.place );
        // What stays gets the mean of both judges: 0.2 here and 0.6 before give 0.4.
        if( act > 0 )
            left.push_back( { hit.place, ( act + hit.act ) * 0.5f } );
    }
    hitsA.swap( left );
}
