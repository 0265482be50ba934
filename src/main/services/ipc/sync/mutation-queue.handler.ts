/*
 * Gives the windows a mutation queue that is kept in the main process. Each request opens the
 * queue through withMutationQueue, and a page gets a plain fallback when that yields null or
 * something throws.
 */
import { z } from 'zod';
import { logger } from '../../../logger';
import { type WindowMutationQueue, withMutationQueue } from '../../sync/window-mutation-queue';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * Only the id is checked; the other fields stay on the record as the page sent them.
 */
const record = z.looseObject({ id: z.string() });

const frame = <Fallback>(label: string, fallback: Fallback) =>
  ({
    label,
    open: true,
    // The error goes to the log and the page gets the fallback: an empty list for load, false for
    // the others.
    failure: (error: unknown) => {
      logger.error(`[mutation-queue-ipc] ${label} failed:`, error);
      return fallback;
    },
  }) as const;

/**
 * The work returns nothing, and undefined counts as done; only null, when there was no queue to
 * work on, gives false.
 */
const write = async (work: (queue: WindowMutationQueue) => void): Promise<boolean> =>
  (await withMutationQueue(work)) !== null;

export class MutationQueueIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    loadMutationQueue: {
      ...frame('load', []),
      run: async () => (await withMutationQueue((queue) => queue.load())) ?? [],
    },
    saveMutationQueue: {
      ...frame('save', false),
      args: z.tuple([z.array(record)]),
      run: ([records]) => write((queue) => queue.save(records)),
    },
    upsertQueuedMutation: {
      ...frame('upsert', false),
      args: z.tuple([record]),
      run: ([mutation]) => write((queue) => queue.upsert(mutation)),
    },
    removeQueuedMutations: {
      ...frame('remove', false),
      args: z.tuple([z.array(z.string())]),
      run: ([ids]) => write((queue) => queue.remove(ids)),
    },
    clearMutationQueue: { ...frame('clear', false), run: () => write((queue) => queue.clear()) },
  };
}
