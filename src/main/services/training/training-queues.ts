import { type Release, releaseAll } from '@shared/core/release';
import { logger } from '../../logger';
import { onScopePurge } from '../persistence/scope/scope-purge';
import { contractOfStudioWork } from '../persistence/scope/studio-work';
import {
  PENDING_DAY_OVERRIDES,
  PROGRAM_ADOPTIONS,
  STUDIO_COMMANDS,
  STUDIO_DRAFTS,
  STUDIO_INSTANCE_DRAFTS,
} from '../persistence/store/queue-tables';
import { queuedChanges } from '../persistence/store/queued-changes';
import { registerSideQueue, type SideQueue } from '../sync/side-queues';
import { dayOverridesService } from './day-overrides/day-overrides-service';
import { adoptionRecords } from './programs/adoption-store';
import { programAdoptions } from './programs/program-adoption-service';
import { queuedCommands, studioCommands } from './programs/studio-commands';
import { instanceDrafts, templateDrafts } from './programs/studio-drafts';

export const PENDING_SOURCE_DAY_OVERRIDES = 'day_overrides';
const STUDIO_REPLAY_INTERVAL_MS = 5000;

const QUEUES: readonly SideQueue[] = [
  {
    name: PENDING_SOURCE_DAY_OVERRIDES,
    count: () => dayOverridesService.pendingCount(),
    drain: () => dayOverridesService.drainPendingOps(),
    restore: {
      [PENDING_DAY_OVERRIDES]: (row) => dayOverridesService.adoptKeptOps(queuedChanges(row)),
    },
  },
  {
    name: 'program_adoptions',
    count: () => programAdoptions.pendingCount(),
    drain: () => programAdoptions.drain(),
    restore: { [PROGRAM_ADOPTIONS]: (row) => programAdoptions.restore(adoptionRecords.typed(row)) },
  },
  {
    name: 'program_studio',
    count: () => studioCommands.pending().length,
    drain: () => studioCommands.drain(),
    restore: {
      [STUDIO_COMMANDS]: (row) => queuedCommands.restore(row),
      [STUDIO_DRAFTS]: (row) => templateDrafts.restore(row),
      [STUDIO_INSTANCE_DRAFTS]: (row) => instanceDrafts.restore(row),
    },
  },
];

/** Nothing may stay on this machine of a client whom the user no longer coaches. */
function forgetContracts(isPurged: (contractId: string) => boolean): void {
  dayOverridesService.forgetContracts(isPurged);
  for (const table of [queuedCommands, instanceDrafts]) {
    const purged = table.all().filter((row) => isPurged(contractOfStudioWork(row) ?? ''));
    table.remove(...purged.map(({ id }) => id));
  }
}

/** Connects the training queues to synchronisation. The release stops them and keeps their work. */
export function installTrainingQueues(): Release {
  const replay = setInterval(() => {
    studioCommands.drain().catch((error) => logger.warn('[ProgramStudio] Replay failed:', error));
  }, STUDIO_REPLAY_INTERVAL_MS).unref();
  const disconnect = releaseAll([
    ...QUEUES.map(registerSideQueue),
    onScopePurge((table, matches) => {
      if (table === 'client_contracts') forgetContracts(matches);
    }),
  ]);
  return () => {
    disconnect();
    clearInterval(replay);
    dayOverridesService.clearForLogout({ keepPersisted: true });
    programAdoptions.clearForLogout();
  };
}
