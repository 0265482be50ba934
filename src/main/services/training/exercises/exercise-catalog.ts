import { sdkStorage } from '../../persistence/sdk-storage';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { ExerciseCatalogService } from './exercise-catalog-service';

/** The catalogue of this process's mirror. */
export const exerciseCatalog = new ExerciseCatalogService(sdkStorage, () => ({
  actorId: mainSdkService.getUserId(),
  companyId: mainSdkService.getEffectiveTenantId(),
}));
