#include "vlf_SumTables.h"

#include "eim_Scaling.h"

void vlf_SumTables::start( const eim_ByteImage& imageA, int32 rowsA, int32 patchHeightA, const ebs_ClassId& detectorA )
{
    imageE = &imageA;
    detectorE = &detectorA;
    firstE = 0;
    if( rowsA != 0 && rowsA < patchHeightA )
        ert_raiseError( "void %s::createSectionIntImages() const:\nsectionHeightE (%i) too low", detectorA.name(),
                        rowsA );
    rowsE = rowsA ? std::min( rowsA, imageA.height() ) : imageA.height();
    for( eim_IntImage* const table : { &sumsE, &squaresE } )
    {
        table->size( imageA.width() + 1, rowsE + 1 );
        std::fill_n( table->begin(), table->width(), 0 );
    }
    eim_integrateRows( imageA, 0, rowsE, sumsE, squaresE, 0 );
}

void vlf_SumTables::cover( int32 firstA, int32 countA )
{
    const int32 shift = firstA - firstE;
    if( shift + countA <= rowsE )
        return;
    const char* const name = detectorE->name() + 4;
    if( rowsE < countA )
        ert_raiseError( "blf_%s_updateIntImageSection:\nsectionHeightE (%i) too low", name, rowsE );
    const int32 rows = std::min( shift, imageE->height() - firstE - rowsE );
    if( rows < 1 )
        ert_raiseError( "blf_%s_updateIntImageSection:\nsection shift (%i) zero or negative", name, rows );
    moveDown( rows );
    if( firstA - firstE + countA > rowsE )
        ert_raiseError( "blf_%s_updateIntImageSection:\ninsufficient section shift (%i)", name, rows );
}

// Sums go on from those of the rows above, so they stay the same for the same place.
void vlf_SumTables::moveDown( int32 rowsA )
{
    for( int32 left = rowsA; left > 0; )
    {
        const int32 rows = std::min( left, rowsE );
        for( eim_IntImage* const table : { &sumsE, &squaresE } )
            std::copy( table->row( rows ), table->row( rowsE + 1 ), table->row( 0 ) );
        eim_integrateRows( *imageE, firstE + rowsE, rows, sumsE, squaresE, rowsE - rows );
        firstE += rows;
        left -= rows;
    }
}

vlf_Patch vlf_SumTables::patch( int32 widthA, int32 heightA, int32 xA, int32 yA ) const
{
    vlf_Patch patch( widthA, heightA, imageE->width(), imageE->height(), sumsE.width() );
    patch.x = xA;
    patch.y = yA;
    patch.pixels = imageE->row( yA ) + xA;
    patch.sums = reinterpret_cast<const uint32*>( sumsE.row( yA - firstE ) ) + xA;
    patch.squares = reinterpret_cast<const uint32*>( squaresE.row( yA - firstE ) ) + xA;
    return patch;
}
