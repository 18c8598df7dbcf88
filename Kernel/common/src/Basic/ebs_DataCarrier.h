#pragma once

#include "ebs_Flags.h"
#include "ebs_Object.h"

class ebs_ObjectFRPtr;

// What processing modules pass on to one another: data, and whether they were approved.
class ebs_DataCarrier : public ebs_Object
{
    K_COPIED( ebs_DataCarrier )
    ebs_DataCarrier() = default;
    ebs_DataCarrier( const ebs_DataCarrier& ) : ebs_DataCarrier() {} // leaves the status out
    void fields( ebs_Fields& f ) override;

    virtual bool isApproved() const { return statusE & approved; }
    ebs_Flags status() const { return statusE; }
    void status( ebs_Flags statusA ) { statusE = statusA; }
    void status( const ebs_DataCarrier& carrierA ) { statusE = carrierA.statusE; }
    void combineStatus( const ebs_DataCarrier& carrierA );             // and notes whether it was refused
    static void readData( esm_InStream& inA, ebs_ObjectFRPtr& dataA ); // an object or the name of its file

protected:
    static constexpr uint32 approved = 1u << 31;
    static constexpr uint32 refused = 1u << 30;
    ebs_Flags statusE;
};
