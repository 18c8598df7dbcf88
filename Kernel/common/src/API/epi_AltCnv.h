#pragma once

#include "ebs_IntArr.h"
#include "epi_Module.h"
#include "ets_Float2DAlt.h"

// Brings a face into a reference pose: fits the affine map that carries what is found in the carrier onto a reference,
// and applies it to a list of records.
class epi_AltCnv : public epi_Module
{
    K_OBJECT( epi_AltCnv, epi_Module )
    epi_AltCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;
    void collectivate() override;
    void free() override;

protected:
    void inProcess() const override;

private:
    void transformList( ebs_Fields& f );
    ets_Float2DAlt fit( const ebs_Object& srcA, const ebs_Object& dstA ) const;
    void transform( const ebs_Object& srcA, ebs_Object& dstA, const ets_Float3DAlt& altA, epi_DCRID idA ) const;

    epi_DCRID srcRefObjIdE = epi_MAIN_SPATIAL_GRAPH;
    ebs_ObjectFRef dstRefObjRefE;    // a rectangle, landmarks or points; without it nothing is fitted
    ebs_Flags groupBfE = 0xFFFFFFFF; // the landmarks that count
    ets_AltType altTypeE = ets_RIGID;
    ebs_ObjectRef preAltRefE; // maps that come before and after the fitted one
    ebs_ObjectRef postAltRefE;
    epi_DCRID effAltIdE = epi_TEMP_ALT; // where the whole map is left
    ebs_IntArr sourceIdsE;              // the records that it is applied to
    ebs_IntArr targetIdsE;              // and where the results go
    int32 widthE = 128;                 // of resulting images
    int32 heightE = 128;
};
