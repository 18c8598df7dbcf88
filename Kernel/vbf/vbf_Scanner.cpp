#include "vbf_Scanner.h"

#include "ebs_Fields.h"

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
}

bool vbf_Scanner::holdsBox( const vbf_BitParam& paramA ) const
{
    return vbf_BitImage::holdsBox( workImage().width() - 2 * borderWidth, workImage().height() - 2 * borderHeight,
                                   paramA );
}

void vbf_Scanner::setBitParam( const vbf_BitParam& paramA ) const
{
    Work& work = *workE;
    if( work.bitScale == scale() && work.bitParam == paramA )
        return;
    const ebs_String function( "void %s::createBitImage() const", classId().name() );
    work.bits.create( workImage(), borderWidth, borderHeight, paramA, function.text() );
    work.bitParam = paramA;
    work.bitScale = scale();
}

bool vbf_Scanner::isPlace( const ets_Int2DVec& placeA ) const
{
    return placeA.x >= 0 && placeA.x <= workImage().width() - patchWidth && placeA.y >= 0 && placeA.y < rows();
}

uint32* vbf_Scanner::wordBuffer( int32 sizeA ) const
{
    workE->words.size( sizeA );
    return reinterpret_cast<uint32*>( workE->words.data() );
}
const uint32* vbf_Scanner::patch( const ets_Int2DVec& placeA ) const
{
    uint32* const words = wordBuffer( patchWidth );
    workE->bits.columnWords( placeA.x, placeA.y, patchWidth, words );
    return words;
}
const uint32* vbf_Scanner::patchRow( int32 yA ) const
{
    uint32* const words = wordBuffer( workImage().width() );
    workE->bits.columnWords( 0, yA, workImage().width(), words );
    return words;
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
