/*
 * Reads of feature flags and a check by flag name are all handed to one shared service; the two
 * reads differ only in the argument true.
 */
import { z } from 'zod';
import { featureFlagsService } from '../../company/feature-flags-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/** The entries are open: the service checks the account itself, and has no flags without one. */
export class FeatureFlagsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getFeatureFlags: {
      label: 'Load feature flags',
      open: true,
      run: () => featureFlagsService.fetchFlags(),
    },
    refreshFeatureFlags: {
      label: 'Refresh feature flags',
      open: true,
      run: () => featureFlagsService.fetchFlags(true),
    },
    isFeatureEnabled: {
      label: 'Check feature flag',
      open: true,
      args: z.tuple([z.string()]),
      run: ([flag]) => featureFlagsService.isEnabled(flag),
      // A check that fails looks the same as a flag that is off.
      failure: () => false,
    },
  };
}
