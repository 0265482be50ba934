/*
 * Passes reports from pages to the telemetry services: errors, product usage, screen time and
 * searches. The requests are marked open, and little is checked here, as the services judge the
 * content themselves. Where a failure is given, it decides what the page learns when a report
 * could not be taken.
 */
import type { SearchClickReport, SearchReport } from '@shared/bridge/members/search';
import { asArray } from '@shared/core/guards';
import { z } from 'zod';
import { logger } from '../../../logger';
import { forwardPageReport } from '../../performance/error-reports/reporting';
import { enqueueScreenTime } from '../../telemetry/screen-time';
import { recordClick, recordSearch } from '../../telemetry/search-events';
import { productUsage } from '../../telemetry/usage/product-usage';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * Only event_id is required; a loose object keeps the other keys, so the rest of the report is
 * passed on intact.
 */
const pageReport = z.looseObject({ event_id: z.string() });

/** The services check each report and skip a wrong one; the outbox checks who is signed in. */
export class TelemetryIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    relayErrorReport: {
      label: 'Relay error report',
      open: true,
      args: z.tuple([z.unknown()]),
      run: ([report]) => forwardPageReport(pageReport.parse(report)),
    },
    productUsageSignal: {
      label: 'Report usage',
      open: true,
      args: ([signal]) => [signal],
      run: ([signal], { window }) => productUsage.receive(signal, window),
      // The page gets no error for a usage signal that failed.
      failure: () => undefined,
    },
    productUsageGetSetting: {
      label: 'Read usage setting',
      open: true,
      run: () => productUsage.setting,
    },
    productUsageSetSetting: {
      label: 'Save usage setting',
      open: true,
      // Only a real boolean counts: 'true' or 1 throws, so the setting cannot be switched by a
      // value that merely looks true.
      args: ([enabled]) => {
        if (typeof enabled !== 'boolean') throw new Error('invalid setting');
        return [enabled];
      },
      run: ([enabled]) => {
        productUsage.setEnabled(enabled);
        return { enabled };
      },
    },
    enqueueScreenTimeEvents: {
      label: 'Queue screen time',
      open: true,
      args: ([spans]) => [asArray(spans)],
      // Awaited here so that the answer can say how many spans were queued.
      run: async ([spans]) => ({ queued: await enqueueScreenTime(spans) }),
      failure: (error) => {
        logger.error('[screen-time] enqueue failed', error);
        return { success: false, error: 'enqueue_failed' };
      },
    },
    reportSearch: {
      label: 'Report search',
      open: true,
      args: z.tuple([z.custom<SearchReport>()]),
      // z.custom without a check accepts any value, so SearchReport is a type for the code and no
      // proof of the content.
      run: ([report]) => recordSearch(report),
    },
    reportSearchClick: {
      label: 'Report search click',
      open: true,
      args: z.tuple([z.custom<SearchClickReport>()]),
      run: ([report]) => recordClick(report),
    },
  };
}
