#pragma once

#include "vpi_PlaneCodec.h"

// The codec as an object, which two libraries have under a name of their own.
template<class Param>
class vpi_JpvCodec
{
public:
    void encode( const eim_ByteImage& imageA, ebs_ByteArr& bytesA ) const { vpi_encode( paramE, imageA, bytesA ); }
    void encode( const eim_UVByteImage& imageA, ebs_ByteArr& bytesA ) const { vpi_encode( paramE, imageA, bytesA ); }
    void decode( const ebs_ByteArr& bytesA, eim_ByteImage& imageA ) const { vpi_decode( paramE, bytesA, imageA ); }
    void decode( const ebs_ByteArr& bytesA, eim_UVByteImage& imageA ) const { vpi_decode( paramE, bytesA, imageA ); }

    void encodePlane( const eim_ByteImage& imageA, ebs_ByteArr& bytesA ) const
    {
        vpi_encodePlane( paramE, imageA, bytesA );
    }
    void decodePlane( const ebs_ByteArr& bytesA, eim_ByteImage& imageA ) const
    {
        vpi_decodePlane( paramE, bytesA, imageA );
    }
    int32 encodeBlock( int32 dcA, int32 shiftA, const eim_ByteImage& imageA, int32 columnA, int32 rowA,
                       ebs_ByteArr& bytesA ) const
    {
        return vpi_encodeBlock( paramE, dcA, shiftA, imageA, columnA, rowA, bytesA );
    }
    int32 decodeBlock( int32 dcA, int32 shiftA, eim_ByteImage& imageA, int32 columnA, int32 rowA,
                       const ebs_ByteArr& bytesA ) const
    {
        return vpi_decodeBlock( paramE, dcA, shiftA, imageA, columnA, rowA, bytesA );
    }

protected:
    vpi_JpvCodec() = default;
    explicit vpi_JpvCodec( const Param& paramA ) : paramE( paramA ) {}

    Param paramE;
};
