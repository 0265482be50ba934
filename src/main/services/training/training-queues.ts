/*
 * Joins the trainer's queued work (day overrides, program adoptions, studio commands and drafts)
 * to synchronisation. Each queue offers a count, a drain and handlers that take kept rows back,
 * while the services behind it hold the work itself. When a purge hits client contracts or
 * adoptions, the callback collects the work that goes with them, both from the stores and from the
 * rows the purge dropped, and announces the losses. Installing also starts a timer that replays
 * studio commands, and the returned release undoes all of it.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { type Release, releaseAll } from '@shared/core/release';
import type { StudioCommand } from '@shared/programs/studio-protocol';
import { logger } from '../../logger';
import { onScopePurge } from '../persistence/scope/scope-purge';
import type { Matches } from '../persistence/scope/scoped-work';
import { contractOfStudioWork } from '../persistence/scope/studio-work';
import {
  PENDING_DAY_OVERRIDES,
  PROGRAM_ADOPTIONS,
  STUDIO_COMMANDS,
  STUDIO_DRAFTS,
  STUDIO_INSTANCE_DRAFTS,
} from '../persistence/store/queue-tables';
import { queuedChanges } from '../persistence/store/queued-changes';
import { CLIENT_LOST } from '../sdk/offline/server/failures';
import { registerSideQueue, type SideQueue } from '../sync/side-queues';
import { dayOverridesService } from './day-overrides/day-overrides-service';
import { adoptionRecords } from './programs/adoption-store';
import { announceDroppedAdoption, announceDroppedProgram } from './programs/dropped-program';
import { programAdoptions } from './programs/program-adoption-service';
import { droppedCommand, queuedCommands, studioCommands } from './programs/studio-commands';
import { instanceDrafts, programOfDraft, templateDrafts } from './programs/studio-drafts';

export const PENDING_SOURCE_DAY_OVERRIDES = 'day_overrides';
const STUDIO_REPLAY_INTERVAL_MS = 5000;

/**
 * The keys under `restore` are table names, so a kept row finds its handler by the table it came
 * from. A new table of queued work needs an entry here to be restored.
 */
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

/** What a purge has dropped of a table's work that was kept over a forced sign-out. */
type KeptIn = (table: string) => readonly UnknownRecord[];

/** Nothing may stay on this machine of a client whom the user no longer coaches. */
function forgetContracts(isPurged: (contractId: string) => boolean, keptIn: KeptIn): void {
  dayOverridesService.forgetContracts(isPurged, keptIn('day_overrides'));
  const isOfPurged = (row: object) => isPurged(contractOfStudioWork(row) ?? '');
  // Both lists are taken before the removals below, because the announcements further down still
  // need the rows.
  const drafts = instanceDrafts.all().filter(isOfPurged);
  const commands = queuedCommands.all().filter(isOfPurged);
  instanceDrafts.remove(...drafts.map(({ id }) => id));
  queuedCommands.remove(...commands.map(({ id }) => id));
  // Rows from `keptIn` are already dropped by the purge, so they join after the removal and are
  // not matched against the contract again. A draft without unsaved changes holds nothing to lose
  // and goes silently.
  const unsaved = drafts
    .concat(keptIn(STUDIO_INSTANCE_DRAFTS).map(instanceDrafts.typed))
    .filter(({ is_unsaved }) => is_unsaved);
  for (const { id, contract_id, updated_at, draft } of unsaved) {
    const { source } = draft;
    const program = { id, name: source.name, contract: contract_id, changedAt: updated_at };
    announceDroppedProgram({ ...program, written: source }, CLIENT_LOST);
  }
  // Such as an assignment; an edit has its draft.
  const hasDraft = ({ path }: StudioCommand) =>
    unsaved.some(({ id }) => path.includes(programOfDraft(id)));
  // A command whose path includes the program of an unsaved draft is skipped, or the same program
  // would be announced twice. A command whose draft was already saved is still announced here.
  const unknown = commands
    .concat(keptIn(STUDIO_COMMANDS).map(queuedCommands.typed))
    .filter((command) => !hasDraft(command));
  for (const command of unknown) announceDroppedProgram(droppedCommand(command), CLIENT_LOST);
}

/** The server has never had them: they go with their client. Of a refused one its author knows. */
function announceLostAdoptions(isPurged: Matches, keptIn: KeptIn): void {
  // Stored records are matched by id and content; those the purge dropped are added unmatched.
  // Nothing is removed here, this only announces.
  const lost = adoptionRecords
    .all()
    .filter((record) => isPurged(record.id, { ...record }))
    .concat(keptIn(PROGRAM_ADOPTIONS).map(adoptionRecords.typed))
    .filter(({ status }) => status === 'pending');
  for (const record of lost) announceDroppedAdoption(record, CLIENT_LOST);
}

/** Connects the training queues to synchronisation. The release stops them and keeps their work. */
export function installTrainingQueues(): Release {
  // A failed replay is logged and the timer goes on, so the next attempt follows 5 seconds later.
  // `unref` keeps the timer from holding the process open.
  const replay = setInterval(() => {
    studioCommands.drain().catch((error) => logger.warn('[ProgramStudio] Replay failed:', error));
  }, STUDIO_REPLAY_INTERVAL_MS).unref();
  const disconnect = releaseAll([
    ...QUEUES.map(registerSideQueue),
    onScopePurge((table, matches, dropped) => {
      // The inner `table` is that of the dropped row, not the purged one: a purge of
      // `client_contracts` can carry rows of several queue tables.
      const keptIn: KeptIn = (source) =>
        dropped.filter(({ table }) => table === source).map(({ change }) => change);
      if (table === 'client_contracts') forgetContracts(matches, keptIn);
      if (table === PROGRAM_ADOPTIONS) announceLostAdoptions(matches, keptIn);
    }),
  ]);
  // Purge callbacks and the replay end before the services are cleared. `keepPersisted` leaves the
  // stored day overrides for a later restore.
  return () => {
    disconnect();
    clearInterval(replay);
    dayOverridesService.clearForLogout({ keepPersisted: true });
    programAdoptions.clearForLogout();
  };
}
