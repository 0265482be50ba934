/*
 * Keeps the older sync channels answering. Some refuse with a fixed text or do nothing, while the
 * others still work on local rows, the undo log or the server's health samples. Undo takes two
 * requests: a page records the state before a change, and a later request reverts the newest
 * entry.
 */
import { isRecord } from '@shared/core/guards';
import { z } from 'zod';
import { fetchRecord } from '../../sdk/call-endpoint';
import { localPersistence } from '../../sync/local-persistence';
import { recordForUndo, undoLatest } from '../../sync/revert-log';
import { sdkSyncService } from '../../sync/sdk-sync-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

const COUNTED_TABLES = ['profiles', 'companies', 'user_company_roles', 'subscription_contracts'];
const NO_OAUTH = 'OAuth sign-in is not yet implemented by the server';

/**
 * The previous state may be null but not left out: null means that there was no row before, so
 * undoing removes it. Further keys pass through, as the object is loose.
 */
const revertEntry = z.looseObject({
  table: z.string(),
  entityId: z.string(),
  beforeState: z.record(z.string(), z.unknown()).nullable(),
  label: z.string().optional(),
});

const sampleQuery = z.object({
  sessionId: z.string().optional(),
  start: z.string().optional(),
  end: z.string().optional(),
  limit: z.int().nonnegative().optional(),
});

/**
 * Builds a complete entry whose run does nothing but refuse; the text serves as both the label and
 * the error that the page gets.
 */
const alwaysFails = (error: string) =>
  ({ label: error, open: true, run: () => refuse({ success: false, error }) }) as const;

/** Channels from before the mirror. The bridge still offers them; no screen depends on them. */
export class LegacySyncIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    initializeSync: alwaysFails('Legacy sync deprecated - use SDK sync service'),
    syncToServer: alwaysFails('Sync to server deprecated - SDK handles this automatically'),
    clearCredentials: alwaysFails('Clear credentials not implemented'),
    getOAuthUrl: { ...alwaysFails(NO_OAUTH), args: () => [''] },
    finalizeSessionAfterRedirect: alwaysFails(NO_OAUTH),
    syncFromServer: {
      label: 'Sync from server',
      open: true,
      // Succeeds with a message instead of refusing, so a caller that still asks for this sync
      // sees no error.
      run: () => ({ message: 'No-op (legacy normalized sync removed)' }),
    },
    clearLocalData: {
      label: 'Failed to clear local data',
      open: true,
      run: () => {
        localPersistence.close();
        sdkSyncService.reset();
      },
    },
    debugSyncCounts: {
      label: 'Count local rows',
      // A table without a repository counts as -1, which keeps it apart from an empty one, which
      // counts as 0.
      run: () =>
        Object.fromEntries(
          COUNTED_TABLES.map((table) => [
            table,
            localPersistence.getRepository(table)?.getAll().length ?? -1,
          ]),
        ),
    },
    recordForUndo: {
      label: 'Record for undo',
      args: z.tuple([revertEntry]),
      run: ([entry]) => recordForUndo(entry),
    },
    undoMutation: {
      label: 'Undo',
      // The log chooses the entry, so the page passes nothing and learns from the answer what was
      // reverted.
      run: () => ({ revertedEntry: undoLatest() }),
      failure: unlabelled('[mutations:undo] error'),
    },
    fetchHealthSamples: {
      label: 'Fetch health samples',
      args: z.tuple([sampleQuery]),
      run: async ([{ sessionId, start, end, limit }]) => {
        // The schema lets 0 through, and `||` treats it like a missing limit: both ask for 1000,
        // while 250 stays 250.
        const { data } = await fetchRecord<{ data?: unknown }>('GET /api/v1/sync/health_samples', {
          query: { session_id: sessionId, start, end, limit: limit || 1000 },
        });
        // Data that isn't a list becomes an empty one, and items that aren't records are left out,
        // so the page can rely on a list of records.
        return Array.isArray(data) ? data.filter(isRecord) : [];
      },
      failure: unlabelled('[IPC] sync:fetchHealthSamples failed:'),
    },
  };
}
