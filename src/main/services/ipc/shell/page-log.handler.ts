/*
 * Writes what pages log into the main log, and reports their uncaught errors to telemetry as well.
 * Both requests are open, so pages can use them before anybody has signed in.
 */
import { z } from 'zod';
import { logger } from '../../../logger';
import { reportException } from '../../performance/telemetry';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * The level "log" writes as info, unless the logger has an entry of that name, since later entries
 * win.
 */
const WRITERS = new Map([['log', logger.info], ...Object.entries(logger)]);

const logSchema = z.looseObject({
  level: z.string().optional(),
  tag: z.string().optional(),
  args: z.array(z.unknown()).optional(),
});

const errorSchema = z.object({
  message: z.string().optional(),
  stack: z.string().optional(),
  handler: z.string().optional(),
  extra: z.record(z.string(), z.unknown()).optional(),
});

/** Carries a page's log lines and uncaught errors into the log of the main process. */
export class PageLogIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    relayPageLog: {
      label: 'Relay page log',
      open: true,
      args: z.tuple([logSchema]),
      // A line without args is printed whole: { note: "x" } becomes info("[Renderer]", { note: "x"
      // }), as the loose schema keeps unknown fields. A level without a writer drops the line
      // silently.
      run: ([line]) =>
        WRITERS.get(line.level ?? 'log')?.(line.tag ?? '[Renderer]', ...(line.args ?? [line])),
      failure: () => logger.warn('[renderer:log] failed to print payload'),
    },
    relayPageError: {
      label: 'Relay page error',
      open: true,
      args: z.tuple([errorSchema]),
      run: ([{ message, stack, handler = 'renderer:error', extra = {} }]) => {
        const error = new Error(message || 'Unknown renderer error');
        // Otherwise the stack would point to this handler, where the error object is made, and not
        // to the page's code.
        if (stack) error.stack = stack;
        reportException(error, { tags: { handler }, extra });
        logger.error(`[${handler}]`, error.message);
      },
    },
  };
}
