/*
 * Holds an ordered list of record actions, read from text or binary data, which each processing
 * pass applies to the carrier.
 */
#pragma once

#include "epi_Module.h"

// Copies, shares and removes records.
class epi_CopyCnv : public epi_Module
{
    K_OBJECT( epi_CopyCnv, epi_Module )
    epi_CopyCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;
    void free() override { actionsE.clear(); }

protected:
    void inProcess() const override;

private:
    // These numbers are stored in the binary form, so changing them would alter the meaning of
    // saved lists.
    enum Kind : int32
    {
        COPY = 1,
        REFERENCE
    };
    struct Action // a copy to epi_UNUSED removes the record
    {
        void writeText( esm_OutStream& outA ) const;
        void readText( const ebs_String& lineA );

        int32 kind;
        epi_DCRID source;
        epi_DCRID destination;
    };
    void binaryActions( ebs_Fields& f );

    ert_TmplArr<Action> actionsE;
};
