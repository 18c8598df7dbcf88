/*
 * Rates how alike two bit images are by looking for patches of the first in the second and asking
 * whether neighbouring patches moved alike. Both relators collect one displacement per patch, row
 * by row, and hand them to vfh_coherence(), which needs that order to know the neighbours. One
 * relator puts its patches around nodes of a graph that is mapped onto the landmarks of the first
 * cue, the other on a fixed grid of words. How well a patch fits is not used, only where it fits
 * best.
 */
#include "vfh_BitImgRelators.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "vfh_BitImgCue.h"
#include "vfh_BitSearch.h"
#include "vfr_NormalizedFace.h"

#include <numeric>

namespace
{

// Cells that are joined one by one.
class Groups
{
public:
    explicit Groups( int32 countA ) : parentsE( size_t( countA ) ) { std::iota( parentsE.begin(), parentsE.end(), 0 ); }
    // Hangs the root of one group below that of the other. For two cells of the same group this
    // changes nothing, as a root is its own parent.
    void join( int32 cell1A, int32 cell2A ) { parent( root( cell1A ) ) = root( cell2A ); }
    std::vector<int32> sizes()
    {
        // The size of a group stands at the index of its root; all other cells keep 0.
        std::vector<int32> sizes( parentsE.size() );
        for( int32 i = 0; i < int32( sizes.size() ); ++i )
            ++sizes[size_t( root( i ) )];
        return sizes;
    }

private:
    int32& parent( int32 cellA ) { return parentsE[size_t( cellA )]; }
    int32 root( int32 cellA )
    {
        // On the way up, each cell visited is hung below its grandparent, which shortens later
        // walks.
        while( parent( cellA ) != cellA )
            cellA = parent( cellA ) = parent( parent( cellA ) );
        return cellA;
    }

    std::vector<int32> parentsE;
};

const vfh_BitImgCue& bitImgCue( const evc_Cue& cueA, const char* signatureA )
{
    const auto* const cue = ebs_as<vfh_BitImgCue>( &cueA );
    if( !cue )
        ert_raiseError( "%s: cues must be vfh_BitImgCue", signatureA );
    return *cue;
}

} // namespace

// Joins each cell with its right and its lower neighbour, so that each pair is seen once.
// Closeness passes on along a chain, so the ends of a group may have moved quite differently. Six
// equal displacements in 3 columns form one group, which gives ( 6 - 2 ) / 6.
float vfh_coherence( const std::vector<ets_Int2DVec>& displacementsA, int32 colsA, int32 maxDevA )
{
    const int32 count = int32( displacementsA.size() );
    Groups groups( count );
    const auto join = [&]( int32 cell1A, int32 cell2A )
    {
        ets_Int2DVec difference = displacementsA[size_t( cell1A )];
        difference -= displacementsA[size_t( cell2A )];
        // The comparison is strict: a maxDevA of 0 joins nothing, and 1 joins only equal
        // displacements, since they are whole numbers. A difference of 1, 1 has the square 2 and
        // needs a maxDevA of 2. The product is formed in double so that it can't overflow.
        if( difference.sqrNorm() < double( maxDevA ) * maxDevA )
            groups.join( cell1A, cell2A );
    };
    for( int32 i = 0; i < count; ++i )
    {
        // The last cell of a row must not be joined with the first one of the next.
        if( i % colsA + 1 < colsA )
            join( i, i + 1 );
        if( i + colsA < count )
            join( i, i + colsA );
    }
    int32 together = 0;
    // Cells that are no root have size 0, so the maximum keeps them from counting negatively, just
    // as single patches.
    for( const int32 size : groups.sizes() )
        together += std::max( size - 2, 0 );
    return count > 0 ? float( together ) / float( count ) : 0;
}

void vfh_BitImgRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =  ", patchWidthE );
    f( "search width = ", searchWidthE );
    f( "max dev =      ", maxDevE );
    f( "ref graph =    ", refGraphE );
    f( "patch bit =    ", patchBitE );
    f( "cols =         ", colsE );
    f.check( searchWidthE >= 0 && searchWidthE <= 32768, "search width must be 0 to 32768" );
}

std::vector<ets_Int2DVec> vfh_BitImgRelator::centers( const vfh_BitImgCue& cueA, const char* signatureA ) const
{
    // A copy is mapped, so the reference graph stays as it is for other cues. The first cue must
    // have a graph of its own; without one this raises an error.
    auto graph = refGraphE.object<egp_SpatialGraph>();
    graph.map(
        egp_rbfMap2D( graph, cueA.refGraph.object<egp_SpatialGraph>(), ets_RIGID_MIRROR, ege_RBF_THIN_PLATE_SPLINE ) );
    const ebs_IntArr nodes = graph.nodeIndexArr( vfr_groupMask( patchBitE ) );
    // The test for 0 has to come first, since the remainder would divide by it.
    if( colsE <= 0 || nodes.size() % colsE != 0 )
        ert_raiseError( "%s:\ncols, rows mismatch", signatureA );

    // Half the patch and half the search together: 32 and 96 give 64, which keeps the centers
    // between 65 and the size - 65, so that the whole window lies in the image. In an image too
    // small for both limits the lower one wins.
    const int32 margin = ( searchWidthE + patchWidthE ) / 2;
    const auto inside = [margin]( float positionA, int32 sizeA )
    { return std::max( margin + 1, std::min( sizeA - margin - 1, ebs_toInt32( positionA ) ) ); };
    std::vector<ets_Int2DVec> centers;
    for( const int32 node : nodes )
    {
        const ets_Float3DVec& position = graph.node( node ).position;
        centers.emplace_back( inside( position.x, cueA.width() ), inside( position.y, cueA.image().height() ) );
    }
    return centers;
}

ets_Int2DVec vfh_BitImgRelator::displacement( const vfh_BitImgCue& cue1A, const vfh_BitImgCue& cue2A,
                                              const ets_Int2DVec& centerA ) const
{
    // From the center to the upper left corner of the patch. With a center at 100, a patch of 32
    // and a search of 96, x is 84 and the window goes from 36 to 131, with the unmoved place in
    // its middle.
    const int32 x = centerA.x - patchWidthE / 2, y = centerA.y - patchWidthE / 2, range = searchWidthE / 2;
    uint32 patch[32];
    int32 bestX = 0, bestY = 0;
    if( patchWidthE == 32 )
    {
        cue1A.getPatch32( x, y, patch );
        cue2A.search32( x - range, y - range, searchWidthE, searchWidthE, patch, bestX, bestY );
    }
    else
    {
        cue1A.getPatch16( x, y, patch );
        cue2A.search16( x - range, y - range, searchWidthE, searchWidthE, patch, bestX, bestY );
    }
    return { bestX - x, bestY - y };
}

float vfh_BitImgRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature = "float vfh_BitImgRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const vfh_BitImgCue &cue1 = bitImgCue( cue1A, signature ), &cue2 = bitImgCue( cue2A, signature );
    // Has to come before the patches are read, as displacement() takes any width but 32 for 16.
    if( patchWidthE != 32 && patchWidthE != 16 )
        ert_raiseError( "%s:\npatch width %i is not supported", signature, patchWidthE );
    std::vector<ets_Int2DVec> displacements;
    // The centers come from the first cue alone, and the second is searched around the same
    // pixels; it needs no landmarks.
    for( const ets_Int2DVec& center : centers( cue1, signature ) )
        displacements.push_back( displacement( cue1, cue2, center ) );
    return vfh_coherence( displacements, colsE, maxDevE );
}

void vfh_BitImgRigid32Relator::fields( ebs_Fields& f )
{
    // Version 100 knows no symmetric comparison, so a relator read from it stays with one way.
    const int32 version = f.version( record(), 101 );
    f( "xb =    ", xbE );
    f( "yb =    ", ybE );
    f( "cols = ", colsE );
    f( "rows = ", rowsE );
    f( "max dev = ", maxDevE );
    if( version > 100 )
        f( "symmetric = ", symmetricE );
}

float vfh_BitImgRigid32Relator::simOneWay( const vfh_BitImgCue& cue1A, const vfh_BitImgCue& cue2A ) const
{
    const char* const signature =
        "float vfh_BitImgRigid32Relator::sim( const vfh_BitImgCue& cue1A, const vfh_BitImgCue& cue2A ) const";
    // The width is in words, which is in patches, but the height is in pixels.
    const int32 width = cue1A.image().width(), height = cue1A.image().height();
    if( width != cue2A.image().width() || height != cue2A.image().height() )
        ert_raiseError( "%s: cues have different size", signature );
    // The search goes a patch beyond the grid on each side.
    if( xbE < 1 || colsE < 0 || width < int64( xbE ) + colsE + 1 )
        ert_raiseError( "%s: grid does not fit into image: xb = %i, cols = %i, width = %i", signature, xbE, colsE,
                        width );
    // One patch must be left below the grid: yb = 1 and rows = 3 need ( 1 + 3 + 1 ) * 32 = 160
    // pixels. In int64 a huge yb can't wrap around and pass.
    if( ybE < 1 || rowsE < 0 || height < ( int64( ybE ) + rowsE + 1 ) * 32 )
        ert_raiseError( "%s: grid does not fit into image: yb = %i, rows = %i, height = %i", signature, ybE, rowsE,
                        height );

    std::vector<ets_Int2DVec> displacements;
    for( int32 row = 0; row < rowsE; ++row )
        for( int32 col = 0; col < colsE; ++col )
        {
            const ets_Int2DVec place( ( xbE + col ) * 32, ( ybE + row ) * 32 );
            uint32 patch[32];
            cue1A.getPatch32( place.x, place.y, patch );
            ets_Int2DVec best;
            // The ends are exclusive, so each patch may move by -32 to 32 in both directions, 65 x
            // 65 places. The checks above keep all of them within the image.
            vfh_searchBits( cue2A.image(), { place.x - 32, place.y - 32, place.x + 33, place.y + 33 }, 32, patch,
                            vfh_COLUMNS, best );
            best -= place;
            displacements.push_back( best );
        }
    return vfh_coherence( displacements, colsE, maxDevE );
}

float vfh_BitImgRigid32Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature =
        "float vfh_BitImgRigid32Relator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const vfh_BitImgCue &cue1 = bitImgCue( cue1A, signature ), &cue2 = bitImgCue( cue2A, signature );
    // The best place for a patch of one cue need not lead back from the other, so the two ways can
    // differ; their mean doesn't depend on the order of the cues.
    return symmetricE ? 0.5f * ( simOneWay( cue1, cue2 ) + simOneWay( cue2, cue1 ) ) : simOneWay( cue1, cue2 );
}
