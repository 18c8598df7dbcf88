#pragma once

#include "ege_Cluster3D.h"
#include "ets_FloatMat.h"

// How the pull of a point fades with the distance.
enum ege_RBFType : int32
{
    ege_RBF_IDENTITY = 1, // no pull: the affine part alone
    ege_RBF_LINEAR,
    ege_RBF_THIN_PLATE_SPLINE,
    ege_RBF_GAUSSIAN,
    ege_RBF_GAUSSIAN_AUTO,       // as wide as the smallest distance of two points
    ege_RBF_GAUSSIAN_AUTO_LOCAL, // as wide as the distance to the nearest neighbour
    ege_RBF_TRANS_FUNC,
    ege_RBF_ONE_SIDE_CUBIC_SPLINE,
    ege_RBF_HAIRY,
    ege_RBF_HAIRY_AUTO,
    ege_RBF_HAIRY_AUTO_LOCAL
};
const ebs_Names& ebs_names( ege_RBFType );
const char* ets_string( ege_RBFType typeA );
ege_RBFType ege_rbfType( const ebs_String& stringA );

// A smooth warp that carries points onto others: an affine map, and for each point a pull that makes up for what the
// affine map leaves. It is fitted when it is first used, which is why one map serves one thread at a time.
template<class Cluster, class Alt>
class ege_RBFWarp
{
public:
    using Vec = typename Cluster::value_type;

    // Clusters that are nearly equal to the present ones change nothing, unless forced.
    void srcCluster( const Cluster& clusterA, bool forceA = false ) { set( srcClusterE, clusterA, forceA ); }
    void dstCluster( const Cluster& clusterA, bool forceA = false ) { set( dstClusterE, clusterA, forceA ); }
    void rbfType( ege_RBFType typeA ) { set( rbfTypeE, typeA, false ); }
    void altType( ets_AltType typeA ) { set( altTypeE, typeA, false ); }
    const Cluster& srcCluster() const { return srcClusterE; }
    const Cluster& dstCluster() const { return dstClusterE; }

    void init() const; // fits now
    const Alt& alt() const { return fit().alt; }
    void map( const Cluster& inA, Cluster& outA ) const;

protected:
    void fields( ebs_Fields& f );
    bool isEqual( const ege_RBFWarp& otherA ) const;
    void free();
    void map( const Vec* inA, int32 countA, Vec* outA ) const;

private:
    struct Fit
    {
        bool isReady = false;
        Alt alt;
        Cluster centers;        // the source points without doubles
        ets_FloatMat weights;   // a row for each centre; none when the affine map does it all
        ebs_FloatArr sqrWidths; // of each centre, for the LOCAL types
    };
    template<class Value>
    void set( Value& valueA, const Value& newA, bool forceA )
    {
        if( !forceA && valueA == newA )
            return;
        valueA = newA;
        fitE.clear();
    }
    const Fit& fit() const
    {
        if( !fitE->isReady )
            init();
        return *fitE;
    }

    ege_RBFType rbfTypeE = ege_RBF_LINEAR;
    ets_AltType altTypeE = ets_LINEAR;
    Cluster srcClusterE;
    Cluster dstClusterE;
    mutable float sigmaE = 1; // the width; the AUTO types set it when they are fitted
    ebs_Cache<Fit> fitE;
};

class ege_RBFMap2D : public ets_VectorMap2D, public ege_RBFWarp<ege_Cluster2D, ets_Float2DAlt>
{
    K_OBJECT( ege_RBFMap2D, ets_VectorMap2D )
    using ege_RBFWarp::map;
    using ets_VectorMap2D::map;
    void fields( ebs_Fields& f ) override;
    void free() override { ege_RBFWarp::free(); }
    bool operator==( const ebs_Object& objectA ) const override;
    ets_Float2DVec apply( const ets_Float2DVec& vecA ) const override;
    void applyRow( int32 yA, int32 countA, ets_Float2DVec* outA ) const override;
};

class ege_RBFMap3D : public ets_VectorMap3D, public ege_RBFWarp<ege_Cluster3D, ets_Float3DAlt>
{
    K_OBJECT( ege_RBFMap3D, ets_VectorMap3D )
    using ege_RBFWarp::map;
    using ets_VectorMap3D::map;
    void fields( ebs_Fields& f ) override;
    void free() override { ege_RBFWarp::free(); }
    bool operator==( const ebs_Object& objectA ) const override;
    ets_Float3DVec apply( const ets_Float3DVec& vecA ) const override;
};
