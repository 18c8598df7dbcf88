#include "vbf_Scanner.h"

#include "ebs_Fields.h"
#include "vde_DetInfo.h"

void vbf_Scanner::fields( ebs_Fields& f )
{
    settingsFields( f, f.version( record(), 103 ) );
}

void vbf_Scanner::settingsFields( ebs_Fields& f, int32 versionA )
{
    f( "patch width =   ", patchWidth );
    f( "patch height =  ", patchHeight );
    f( "min scale =     ", minScale );
    f( "max scale =     ", maxScale );
    f( "scale step =    ", scaleStep );
    if( versionA > 100 )
    {
        f( "border width =  ", borderWidth );
        f( "border height = ", borderHeight );
    }
    if( versionA > 101 )
        f( "pre filter = ", preFilter );
    if( versionA > 102 )
    {
        f( "min width =  ", minWidth );
        f( "min height = ", minHeight );
    }
}

void vbf_Scanner::assign( const eim_ByteImage& imageA, const vbf_BitParam& bitParamA ) const
{
    assign( imageA, minScale );
    setBitParam( bitParamA );
}

void vbf_Scanner::assign( const eim_ByteImage& imageA, float scaleA ) const
{
    vde_ScaledImage& scaled = workE->scaled;
    if( preFilter )
        vbf_smoothImage( imageA, scaled.source );
    else
        scaled.source = imageA;
    workE->bitScale = 0;
    scaled.start( { scaleA, maxScale, scaleStep, borderWidth, borderHeight, 0, std::max( patchWidth + 1, minWidth ),
                    std::max( patchHeight + 1, minHeight ) },
                  classId() );
    startWalk();
}

void vbf_Scanner::startWalk() const
{
    workE->walk.start( workImage().rect(), patchWidth, patchHeight );
}

bool vbf_Scanner::nextScale() const
{
    const bool isThere = workE->scaled.next();
    if( isThere )
        startWalk();
    return isThere;
}

bool vbf_Scanner::goToScale( float scaleA ) const
{
    const bool isNew = scaleA != scale(), isThere = workE->scaled.goTo( scaleA );
    if( isNew && isThere )
        startWalk();
    return isThere;
}

bool vbf_Scanner::holdsBox( const vbf_BitParam& bitParamA ) const
{
    return vbf_BitImage::holdsBox( workImage().width() - 2 * borderWidth, workImage().height() - 2 * borderHeight,
                                   bitParamA );
}

void vbf_Scanner::setBitParam( const vbf_BitParam& bitParamA ) const
{
    Work& work = *workE;
    if( work.bitScale == scale() && work.bitParam == bitParamA )
        return goToStart();
    const ebs_String function( "void %s::createBitImage() const", classId().name() );
    work.bits.create( workImage(), borderWidth, borderHeight, bitParamA, function.text() );
    work.bitParam = bitParamA;
    work.bitScale = scale();
    startWalk();
}

int32 vbf_Scanner::indexOf( const ets_Int2DVec& placeA ) const
{
    const ets_IntRect& region = workE->walk.region();
    return placeA.x - region.vecMin.x + region.width() * ( placeA.y - region.vecMin.y );
}

int32 vbf_Scanner::positionIndex( const ets_Float2DVec& vecA ) const
{
    const ets_Int2DVec place = workE->scaled.position( vecA );
    return workE->walk.region().inside( place.x, place.y ) ? indexOf( place ) : -1;
}

ets_Float3DVec vbf_Scanner::uls( int32 indexA ) const
{
    const ets_IntRect& region = workE->walk.region();
    const int32 width = std::max( region.width(), 1 );
    return workE->scaled.sourceUls( region.vecMin.x + indexA % width, region.vecMin.y + indexA / width );
}

bool vbf_Scanner::goToIndex( int32 indexA ) const
{
    const int32 width = workImage().width();
    return indexA >= 0 && width > 0 && goTo( indexA % width, indexA / width );
}

void vbf_Scanner::setSubRegion( int32 indexA, int32 widthA, int32 heightA ) const
{
    const int32 width = std::max( workImage().width(), 1 ), x = indexA % width, y = indexA / width;
    setRegion( { x - widthA / 2, y - heightA / 2, x + widthA + patchWidth - 1, y + heightA + patchHeight - 1 } );
}

int32 vbf_Scanner::suppressOverlaps( float overlapThrA, ebs_IntArr& indexArrA, ebs_FloatArr& actArrA ) const
{
    const int32 width = workImage().width();
    ets_Float3DVecArr places;
    for( const int32 index : indexArrA )
        places.append( { float( index % width ), float( index / width ), 1 } );
    vde_suppressOverlaps( overlapThrA, patchWidth, patchHeight, places, actArrA );
    indexArrA.size( places.size() );
    std::transform( places.begin(), places.end(), indexArrA.begin(),
                    [=]( const ets_Float3DVec& placeA ) { return int32( placeA.x ) + width * int32( placeA.y ); } );
    return indexArrA.size();
}

// A line whose pixels are that far apart.
static void smoothLine( const uint8* inA, uint8* outA, int32 countA, int64 stepA )
{
    if( countA < 5 )
    {
        for( int32 i = 0; i < countA; ++i )
            outA[i * stepA] = inA[i * stepA];
        return;
    }
    for( int32 i = 2; i < countA - 2; ++i )
    {
        const uint8* const in = inA + i * stepA;
        const int32 sum = 2 * ( in[-stepA] + in[stepA] + 3 * in[0] ) - ( in[-2 * stepA] + in[2 * stepA] );
        outA[i * stepA] = uint8( std::min( std::max( sum, 0 ) >> 3, 255 ) );
    }
    outA[0] = outA[stepA] = outA[2 * stepA];
    outA[( countA - 2 ) * stepA] = outA[( countA - 1 ) * stepA] = outA[( countA - 3 ) * stepA];
}

void vbf_smoothImage( const eim_ByteImage& inImageA, eim_ByteImage& outImageA )
{
    const int32 width = inImageA.width(), height = inImageA.height();
    eim_ByteImage rows( width, height );
    for( int32 y = 0; y < height; ++y )
        smoothLine( inImageA.row( y ), rows.row( y ), width, 1 );
    outImageA.size( width, height );
    for( int32 x = 0; x < width; ++x )
        smoothLine( rows.data() + x, outImageA.data() + x, height, width );
}
