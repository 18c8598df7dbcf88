/*
 * Checks the fits between point sets in the plane and in space, the fit of a model to its picture,
 * and the radial warps. Most tests move known points by a known map with mapped(), fit a map to
 * the pair and let expectCarries() compare the images point by point. The others feed degenerate
 * input, such as empty, single, collinear or coincident points, and pin down the fallback or the
 * error text.
 */
#include "ebs_testing.h"
#include "ege_lib.h"
#include "ege_RBFMap.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;

using ege_Cluster2DTest = ebs_testing::Library<ege_init>;
using ege_Cluster3DTest = ege_Cluster2DTest;
using ege_RBFMapTest = ege_Cluster2DTest;

static ege_Cluster2D cluster( std::initializer_list<ets_Float2DVec> pointsA )
{
    return arrOf<ege_Cluster2D>( pointsA );
}

// Takes the cluster by value, so the caller's points stay as they were and can serve as the source
// of the fit.
template<class Cluster, class Map>
static Cluster mapped( Cluster clusterA, const Map& mapA )
{
    clusterA.map( mapA );
    return clusterA;
}

// The loop runs over srcA, so dstA needs at least as many points. The tolerance is a distance, not
// a limit per coordinate.
template<class Alt, class Cluster>
static void expectCarries( const Alt& altA, const Cluster& srcA, const Cluster& dstA, double toleranceA = 1e-4 )
{
    for( int32 i = 0; i < srcA.size(); ++i )
    {
        auto difference = altA.apply( srcA[i] );
        difference -= dstA[i];
        EXPECT_LT( difference.norm(), toleranceA ) << "point " << i;
    }
}

TEST_F( ege_Cluster2DTest, FitsWhatThePointsTell )
{
    const ege_Cluster2D points = cluster( { { 0, 0 }, { 4, 1 }, { 1, 3 }, { 5, 5 } } );
    ets_Float2DAlt turned;
    turned.setRotation( 0.5236, { 3, 2 } );
    // Doubles only the matrix and leaves the shift, so (3, 2) is no longer the fixed point. The
    // map is still a turn with a size and a shift.
    turned.mat *= 2;
    // The determinant is -0.36 - 0.64 = -1, a reflection, so the plain rigid types are missing
    // from its row.
    const ets_Float2DAlt mirrored( { 1, 2 }, { 0.6f, 0.8f, 0.8f, -0.6f } );
    // The columns are not orthogonal, which only a linear fit can reproduce.
    const ets_Float2DAlt sheared( { 1, 2 }, { 1, 0.5f, 0.2f, 2 } );
    const struct
    {
        ets_Float2DAlt alt;
        std::vector<ets_AltType> types;
    } rows[] = { { turned, { ets_RIGID, ets_RIGID_MIRROR, ets_LINEAR, ets_RIGID_L2, ets_RIGID_MIRROR_L2 } },
                 { mirrored, { ets_RIGID_MIRROR, ets_LINEAR, ets_RIGID_MIRROR_L2 } },
                 { sheared, { ets_LINEAR } } };
    for( const auto& row : rows )
        for( const ets_AltType type : row.types )
            expectCarries( points.alt( mapped( points, row.alt ), type ), points, mapped( points, row.alt ) );
    // Without leave to mirror, the fit has to keep a positive determinant even when the target is
    // a reflection.
    EXPECT_GT( points.alt( mapped( points, mirrored ), ets_RIGID ).mat.det(), 0 );
}

TEST_F( ege_Cluster2DTest, FitsFewPointsSimply )
{
    // The pair grows from length 2 to 4 and turns from the x axis to the y axis, hence the matrix
    // ( 0, -2, 2, 0 ).
    const ege_Cluster2D eyes = cluster( { { 0, 0 }, { 2, 0 } } ), turned = cluster( { { 5, 5 }, { 5, 9 } } );
    const ets_Float2DMat quarter( 0, -2, 2, 0 );
    for( const ets_AltType type : { ets_RIGID, ets_LINEAR, ets_RIGID_MIRROR } )
        expectCarries( eyes.alt( turned, type ), eyes, turned );
    EXPECT_NEAR( eyes.alt( turned, ets_LINEAR ).mat.yx, quarter.yx, 1e-6 );
    ets_Float2DAlt turn;
    turn.setRotation( 2, { 3, 4 } );
    for( float slope = 0.1f; slope < 2; slope += 0.1f ) // in a line
    {
        const ege_Cluster2D line = cluster( { { 0, 0 }, { 3, 3 * slope }, { 7, 7 * slope }, { 11, 11 * slope } } );
        // The points of eyes do not all lie on the line. A fit that flips across the line would
        // still carry the line itself, but not these.
        expectCarries( line.alt( mapped( line, turn ), ets_RIGID_MIRROR ), eyes, mapped( eyes, turn ) );
        // Points in a line leave a linear map undetermined, so the matrix is expected to be the
        // identity although the points were turned.
        EXPECT_TRUE( line.alt( mapped( line, turn ), ets_LINEAR ).mat == ets_Float2DMat( 1, 0, 0, 1 ) );
    }
    for( const ets_AltType type : { ets_TRANS_SCALE, ets_RIGID, ets_LINEAR, ets_RIGID_MIRROR } )
        EXPECT_TRUE( cluster( { { 1, 2 } } ).alt( cluster( { { 4, 6 } } ), type ) ==
                     ets_Float2DAlt( { 3, 4 }, { 1, 0, 0, 1 } ) );
    // Empty clusters give the identity even for a type that raises an error as soon as there are
    // points.
    EXPECT_TRUE( ege_Cluster2D().alt( ege_Cluster2D(), ets_TRANS_SCALE_XYZ ) == ets_Float2DAlt().setIdentity() );
    EXPECT_NE(
        raised( [&] { eyes.alt( turned, ets_TRANS_SCALE_XYZ ); } ).find( "'ets_TRANS_SCALE_XYZ' is not handled" ),
        std::string::npos );
    EXPECT_NE( raised( [&] { eyes.alt( ege_Cluster2D(), ets_RIGID ); } )
                   .find( "clusterA.size() = '0' differs from size() = '2'" ),
               std::string::npos );
}

TEST_F( ege_Cluster2DTest, MeasuresAndMoves )
{
    EXPECT_TRUE( ege_Cluster2D().boundingBox() == ets_FloatRect() );
    EXPECT_EQ( cluster( { { 3, 4 } } ).rmsRadius(), 0 );
    // The centre is (3, 4), and both points are 5 away from it.
    EXPECT_FLOAT_EQ( cluster( { { 0, 0 }, { 6, 8 } } ).rmsRadius(), 5 );
    ege_Cluster2D grid;
    grid.grid( 3, 2, { 0, 0, 4, 2 } );
    EXPECT_TRUE( grid == cluster( { { 0, 0 }, { 2, 0 }, { 4, 0 }, { 0, 2 }, { 2, 2 }, { 4, 2 } } ) );
    // Source and target are the same object here. The section runs from (2, 0) to (4, 2), so its
    // far corner (4, 2) becomes the image corner (10, 20).
    grid.rescale( grid, { 2, 0, 4, 2 }, 10, 20 );
    EXPECT_TRUE( grid[5] == ets_Float2DVec( 10, 20 ) );
    grid.invRescale( grid, { 2, 0, 4, 2 }, 10, 20 );
    EXPECT_TRUE( grid[5] == ets_Float2DVec( 4, 2 ) );
    grid.append( grid );
    EXPECT_EQ( grid.size(), 12 );
    // The product is 4295032832. Cut to 32 bits it would be 65536 and look like a valid size.
    EXPECT_NE( raised( [&] { grid.grid( 0, 0, 65536, 65537, 1 ); } ).find( "cannot have 65536 x 65537" ),
               std::string::npos );
    // Two negative sides would multiply to 6, so each has to count as zero by itself.
    grid.grid( 0, 0, -2, -3, 1 );
    EXPECT_EQ( grid.size(), 0 );
}

TEST_F( ege_Cluster2DTest, BallsKeepARadiusEach )
{
    ege_BallCluster2D balls;
    read( balls, "ege_BallCluster2D 1.00 size = 1\n( 1, 2 )\nege_BallCluster2D version = 1.00\n"
                 "radius arr = ets_FloatVec size = 1 ( 3 )" );
    balls.append( balls );
    // Points without radii come in with radius 0, giving 3, 3 and 0.
    balls.append( cluster( { { 5, 5 } } ) );
    // Swaps the axes and doubles lengths. The radii become 6, 6 and 0, although the determinant is
    // negative.
    balls.map( ets_Float2DMat( 0, 2, 2, 0 ) );
    EXPECT_TRUE( balls.radiusArr.isEqual( arrOf<ets_FloatVec>( { 6, 6, 0 } ) ) );
    ege_BallCluster2D seen, back;
    // A section 4 wide shown 2 wide halves the radii, and the way back restores them.
    seen.rescale( balls, { 0, 0, 4, 4 }, 2, 2 );
    EXPECT_TRUE( seen.radiusArr.isEqual( arrOf<ets_FloatVec>( { 3, 3, 0 } ) ) );
    back.invRescale( seen, { 0, 0, 4, 4 }, 2, 2 );
    EXPECT_TRUE( back.radiusArr.isEqual( balls.radiusArr ) );
    // Assigning a plain cluster through the base class must also replace the old radii, leaving
    // one for the one point.
    balls = static_cast<const ebs_Object&>( cluster( { { 1, 1 } } ) );
    EXPECT_EQ( balls.radiusArr.size(), 1 );
    EXPECT_NE( raised(
                   [&]
                   {
                       read( balls, "ege_BallCluster2D 1.00 size = 0\nege_BallCluster2D version = 1.00\n"
                                    "radius arr = ets_FloatVec size = 1 ( 3 )" );
                   } )
                   .find( "each point has a radius" ),
               std::string::npos );
}

// These points do not share a plane, so a linear fit in space is fully determined.
static ege_Cluster3D model()
{
    return arrOf<ege_Cluster3D>( { { 0, 0, 1 }, { 4, 0, 0 }, { 0, 5, 2 }, { 3, 4, -3 }, { 1, 1, 4 } } );
}

TEST_F( ege_Cluster3DTest, FitsInSpace )
{
    const ets_Float3DAlt pose( { 7, 8, 9 },
                               ets_float3DMatScale( ets_Float3DMat().setRotation( { 0.3f, -0.5f, 1 } ), 1.5f ) );
    const ege_Cluster3D points = model();
    for( const ets_AltType type : { ets_RIGID, ets_LINEAR } )
        expectCarries( points.alt( mapped( points, pose ), type ), points, mapped( points, pose ) );

    // The plane is tilted, so no coordinate is constant. Fitted to itself it falls back to scaling
    // by 1, which also carries the points outside the plane onto themselves.
    const ege_Cluster3D plane =
        mapped( arrOf<ege_Cluster3D>( { { 0, 0, 0 }, { 4, 0, 0 }, { 0, 5, 0 }, { 3, 4, 0 } } ), pose );
    expectCarries( plane.alt( plane, ets_LINEAR ), points, points );

    const ets_Float3DAlt stretched( { 1, 2, 3 }, ets_Float3DMat::diagonal( 2, 3, 4 ) );
    expectCarries( points.alt( mapped( points, stretched ), ets_TRANS_SCALE_XYZ ), points,
                   mapped( points, stretched ) );
    EXPECT_NE( raised( [&] { points.alt( points, ets_RIGID_MIRROR ); } ).find( "is not handled" ), std::string::npos );
}

TEST_F( ege_Cluster3DTest, FitsModelsToPictures )
{
    // The shift has no z, since a picture cannot tell how far away the model is.
    const ets_Float3DAlt pose( { 7, 8, 0 },
                               ets_float3DMatScale( ets_Float3DMat().setRotation( { 0.3f, -0.5f, 1 } ), 1.5f ) );
    const ets_Float3DAlt fit = ege_rigidAlt( model(), ege_Cluster2D( mapped( model(), pose ) ) );
    for( int32 i = 0; i < 3; ++i )
        EXPECT_LT( ets_float3DVecDiff( fit.mat.column( i ), pose.mat.column( i ) ).norm(), 1e-4 );

    const ege_Cluster3D flat = arrOf<ege_Cluster3D>( { { 0, 0, 2 }, { 4, 0, 2 }, { 0, 5, 2 }, { 3, 4, 2 } } );
    // The centre at depth 2 is carried to depth 0 at scale 1, so the shift is 0 - 2 = -2.
    EXPECT_NEAR( ege_rigidAlt( flat, ege_Cluster2D( flat ) ).vec.z, -2, 1e-5 );
    const ege_Cluster3D eyes = arrOf<ege_Cluster3D>( { { -3, 1, 2 }, { 3, 1.6f, 2 } } );
    ege_Cluster3D line = eyes;
    line.append( { 0, 1.3f, 2 } );
    ege_Cluster3D face = eyes; // in a plane, but with depth
    face.append( arrOf<ege_Cluster3D>( { { -2, 7, 2.9f }, { 2, 7.4f, 2.9f } } ) );
    for( const ege_Cluster3D& points : { flat, eyes, line, face } )
    {
        ege_Cluster2D picture( points );
        picture.scale( 2, {} );
        for( int32 i = 0; i < 3; ++i )
            EXPECT_LT( ets_float3DVecDiff( ege_rigidAlt( points, picture ).mat.column( i ),
                                           ets_Float3DMat::diagonal( 2, 2, 2 ).column( i ) )
                           .norm(),
                       1e-4 );
    }
    // These two points lift the face barely out of its plane. An error of 0.1 in one picture point
    // must then not be read as a strong tilt.
    face.append( arrOf<ege_Cluster3D>( { { -3.1f, 1, 1.95f }, { 3.1f, 1.6f, 1.96f } } ) );
    ege_Cluster2D inexact( face );
    inexact[0].x += 0.1f;
    EXPECT_LT( ets_float3DVecDiff( ege_rigidAlt( face, inexact ).mat.column( 2 ), { 0, 0, 1 } ).norm(), 0.1 );
    EXPECT_NE( raised( [&] { ege_rigidAlt( flat, ege_Cluster2D() ); } ).find( "cluster-sizes differ" ),
               std::string::npos );
}

TEST_F( ege_RBFMapTest, CarriesEachPoint )
{
    const ege_Cluster2D src = cluster( { { 0, 0 }, { 40, 0 }, { 20, 25 }, { 5, 45 }, { 38, 44 } } );
    ege_Cluster2D dst = src;
    dst.translate( { 3, 4 } );
    // One point moves differently from the rest, so the affine part alone cannot meet all targets.
    dst[2] += { 5, -4 };
    ege_RBFMap2D map;
    map.srcCluster( src );
    map.dstCluster( dst );
    // Relies on the enumerators from ege_RBF_LINEAR to ege_RBF_HAIRY_AUTO_LOCAL having consecutive
    // values.
    for( int32 type = ege_RBF_LINEAR; type <= ege_RBF_HAIRY_AUTO_LOCAL; ++type )
    {
        map.rbfType( ege_RBFType( type ) );
        expectCarries( map, src, dst, 0.01 );
    }

    // 300 points take three blocks in map(), of 128, 128 and 44. Indices 255 and 256 lie on either
    // side of a block border.
    ets_Float2DVec row[300];
    map.applyRow( 7, 300, row );
    for( const int32 x : { 0, 255, 256, 299 } )
        EXPECT_TRUE( row[x] == map.apply( { float( x ), 7 } ) );
    map.rbfType( ege_RBF_IDENTITY );
    EXPECT_TRUE( map.apply( { 9, 9 } ) == map.alt().apply( { 9, 9 } ) );
}

TEST_F( ege_RBFMapTest, StaysCalmWherePointsCoincide )
{
    // Static, because a lambda used as a plain function pointer cannot capture a local.
    static std::string warnings;
    ert_messageFunction = []( const char* textA ) { warnings += textA; };
    const ege_Cluster2D src = cluster( { { 0, 0 }, { 40, 0 }, { 20, 25 }, { 5, 45 }, { 40, 0 } } );
    ege_Cluster2D dst = src;
    // Both sources at (40, 0) now have different targets, x = 40 and x = 41, which no map can meet
    // together.
    dst[4] += { 1, 0 };
    ege_RBFMap2D map;
    map.srcCluster( src );
    map.dstCluster( dst );
    for( const ege_RBFType type : { ege_RBF_LINEAR, ege_RBF_GAUSSIAN_AUTO, ege_RBF_HAIRY_AUTO_LOCAL } )
    {
        map.rbfType( type );
        for( const ets_Float2DVec& point :
             { ets_Float2DVec( 0, 0 ), ets_Float2DVec( 41, 1 ), ets_Float2DVec( 20, 20 ) } )
            EXPECT_LT( ets_float2DVecDiff( map.apply( point ), point ).norm(), 2 );
    }
    ege_Cluster2D near = src;
    // The two sources are now 0.1 apart, near enough for the thin plate to count them as one.
    near[4] += { 0.1f, 0 };
    map.srcCluster( near );
    map.rbfType( ege_RBF_THIN_PLATE_SPLINE );
    for( int32 x = -10; x <= 50; x += 5 )
        for( int32 y = -10; y <= 50; y += 5 )
            EXPECT_LT( ets_float2DVecDiff( map.apply( { float( x ), float( y ) } ), { float( x ), float( y ) } ).norm(),
                       2 );
    // Reset, so that later messages are no longer collected here.
    ert_messageFunction = nullptr;
    EXPECT_NE( warnings.find( "init: matrix inversion failed for yCoeffs." ), std::string::npos );
}

TEST_F( ege_RBFMapTest, WorksInSpace )
{
    ege_Cluster3D dst = model();
    dst[3] += { 1, 1, 1 };
    ege_RBFMap3D map;
    map.srcCluster( model() );
    map.dstCluster( dst );
    map.altType( ets_RIGID );
    expectCarries( map, model(), dst, 0.001 );
    // The setter accepts the mismatch; the error comes only when the map is applied.
    map.dstCluster( ege_Cluster3D() );
    EXPECT_NE( raised( [&] { map.apply( {} ); } ).find( "void ege_RBFMap3D::init() const: source and destination" ),
               std::string::npos );
}
