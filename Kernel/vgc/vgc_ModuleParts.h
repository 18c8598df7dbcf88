#pragma once

class epi_CommonDCR;

// Stores the probabilities of the two classes that a classifier tells apart, of which the first one is given.
void vgc_setClassInfo( epi_CommonDCR& carrierA, float probabilityA );
