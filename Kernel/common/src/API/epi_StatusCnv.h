#pragma once

#include "epi_Module.h"

// Changes the flags of a carrier. So it approves what others refused, or the other way round.
class epi_StatusCnv : public epi_Module
{
    K_OBJECT( epi_StatusCnv, epi_Module )
    epi_StatusCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_Flags statusAndE = 0xFFFFFFFF; // the flags that stay
    ebs_Flags statusXorE;              // those that are then turned over
};
