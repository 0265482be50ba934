import type { Release } from '@shared/core/release';
import { onScopePurge } from '../persistence/scope/scope-purge';
import { PENDING_DAY_OVERRIDES } from '../persistence/store/queue-tables';
import { queuedChanges } from '../persistence/store/queued-changes';
import { registerSideQueue } from '../sync/side-queues';
import { dayOverridesService } from './day-overrides/day-overrides-service';

export const PENDING_SOURCE_DAY_OVERRIDES = 'day_overrides';

/** Connects the training queues to synchronisation. The release stops them and keeps their work. */
export function installTrainingQueues(): Release {
  const releases = [
    registerSideQueue({
      name: PENDING_SOURCE_DAY_OVERRIDES,
      count: () => dayOverridesService.pendingCount(),
      drain: () => dayOverridesService.drainPendingOps(),
      restore: {
        [PENDING_DAY_OVERRIDES]: (row) => dayOverridesService.adoptKeptOps(queuedChanges(row)),
      },
    }),
    onScopePurge((table, matches) => {
      if (table !== 'client_contracts') return;
      dayOverridesService.forgetContracts(matches);
    }),
    () => dayOverridesService.clearForLogout({ keepPersisted: true }),
  ];
  return () => {
    for (const release of releases) release();
  };
}
