/*
 * Computes two reports for a trainer within a company, both through the same service. The
 * arguments are reduced to two texts, with '' for an unusable one, and `run` calls the service
 * only if neither is empty.
 */
import { textOrNull } from '@shared/core/guards';
import { trainerActivityService as service } from '../../analytics/trainer/trainer-activity-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { changedPremiseFailure } from './changed-premise-failure';

/** A widget may ask before its ids are known; it then gets no report rather than an error. */
const idsOrEmpty = ([trainerId, companyId]: readonly unknown[]): [string, string] => [
  textOrNull(trainerId) ?? '',
  textOrNull(companyId) ?? '',
];

export class TrainerReportsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    computeTrainerActions: {
      label: 'Compute trainer actions',
      args: idsOrEmpty,
      // For ['t1', ''] the service isn't called. The answer is null, not undefined, because the
      // base class leaves `data` out of its envelope for undefined.
      run: (ids) => (ids.every(Boolean) ? service.computeTrainerActions(...ids) : null),
      failure: changedPremiseFailure('[AnalyticsIpcHandler] Error computing trainer actions:'),
    },
    computeTrainerTime: {
      label: 'Compute trainer time',
      args: idsOrEmpty,
      run: (ids) => (ids.every(Boolean) ? service.computeTrainerTime(...ids) : null),
      failure: changedPremiseFailure('[AnalyticsIpcHandler] Error computing trainer time:'),
    },
  };
}
