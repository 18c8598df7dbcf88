#pragma once

#include "vin_Sample.h"

// What a network makes of the tiles of an image. Another one merges the results of four neighbours and so looks at the
// corner where they meet, which is much cheaper than a look at all pixels around it. Messages tell a signature.
template<class Net>
class vin_TileGrid
{
public:
    using Image = typename Net::Image;

    bool isEmpty() const { return resultsE.size() == 0; }

    // Looks at the tiles from a corner on: one more each way than there are steps.
    void init( const Net& tileNetA, const Net& mergeNetA, const eim_ByteImage& srcA, const vin_Offset& cornerA,
               const ets_Int2DVec& stepsA, ebs_ObjectStack& stackA, const char* signatureA )
    {
        const vin_ImageSize result = tileNetA.rArea(), merged = mergeNetA.fArea();
        if( merged.w != 2.0 * result.w || merged.h != 2.0 * result.h )
            ert_raiseError( "%s: tile-merge area mismatch\n", signatureA );
        const double width = ( stepsA.x + 1.0 ) * result.w, height = ( stepsA.y + 1.0 ) * result.h;
        if( vin_isTooLarge( tileNetA ) || vin_isTooLarge( mergeNetA ) ||
            width * height * sizeof( resultsE.data()[0] ) > maxBytes )
            ert_raiseError( "%s: the networks are too large for %i x %i tiles\n", signatureA, stepsA.x + 1,
                            stepsA.y + 1 );
        tileE = tileNetA.fArea();
        cornerE = cornerA;
        stepsE = stepsA;
        vin_prepare( resultsE, { int32( width ), int32( height ) } );
        const ebs_ScratchObject<Image> tile( stackA );
        tile->size( tileE );
        for( int32 j = 0; j <= stepsA.y; ++j )
            for( int32 i = 0; i <= stepsA.x; ++i )
            {
                vin_cut( srcA, cornerA.x + i * tileE.w, cornerA.y + j * tileE.h, *tile );
                vin_run( tileNetA, {}, { i * result.w, j * result.h }, *tile, resultsE, stackA );
            }
    }

    // For the corner that is nearest to a position. Returns its place.
    ets_Float2DVec merge( const Net& mergeNetA, const ets_Float2DVec& posA, Image& resultA,
                          ebs_ObjectStack& stackA ) const
    {
        const auto block = []( float posA, int32 cornerA, int32 tileA, int32 stepsA )
        {
            const int32 nearest = ebs_round( ( posA - float( cornerA ) - float( tileA ) ) / float( tileA ) );
            return std::max( std::min( nearest, stepsA - 1 ), 0 );
        };
        const int32 column = block( posA.x, cornerE.x, tileE.w, stepsE.x );
        const int32 row = block( posA.y, cornerE.y, tileE.h, stepsE.y );
        const vin_ImageSize front = mergeNetA.fArea();
        vin_prepare( resultA, mergeNetA.rArea() );
        vin_run( mergeNetA, { column * ( front.w / 2 ), row * ( front.h / 2 ) }, {}, resultsE, resultA, stackA );
        return { float( cornerE.x + ( column + 1 ) * tileE.w ), float( cornerE.y + ( row + 1 ) * tileE.h ) };
    }

private:
    static constexpr double maxBytes = 1 << 28; // only damaged models need more

    vin_ImageSize tileE;
    vin_Offset cornerE;
    ets_Int2DVec stepsE;
    Image resultsE;
};
