/*
 * Registers ArtifactsLoaderCSV under its own name during static initialisation.
 */
#include "game/backend/loaders/csv_loaders/ArtifactsLoaderCSV.h"
#include "base/Register.h"

static const Register<ArtifactsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ArtifactsLoaderCSV");
