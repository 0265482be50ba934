/*
 * Answers a window's requests about the activity of a client, from the local mirror, the metric
 * sources and the pulse reader. Each entry of the table pairs a schema for the arguments with the
 * function that runs on them. Builders that need session records go through withRecords, and
 * metric reads that depend on who is looking go through asViewer. Most entries share one failure
 * function, which lets a page tell an overtaken read from one that went wrong.
 */
import type { MetricViewer } from '@shared/activity/metric-detail';
import { ANALYTICS_READ_SUPERSEDED } from '@shared/analytics/analytics-read';
import type { IpcFailure } from '@shared/core/ipc-response';
import { z } from 'zod';
import { calendarFacts } from '../../activity/calendar-facts';
import { type ClientFrame, clientFrame } from '../../activity/client-frame';
import { buildActivityDetail } from '../../activity/detail/activity-detail';
import { buildFeedPage } from '../../activity/feed/feed-page';
import { loadMetricBands } from '../../activity/metrics/metric-bands';
import { loadMetricDetail } from '../../activity/metrics/metric-detail';
import { metricEntriesPage } from '../../activity/metrics/metric-entries';
import { type MetricSources, metricSources } from '../../activity/metrics/metric-sources';
import { loadNightStages } from '../../activity/metrics/night-stages';
import { sessionViewer, type Viewer } from '../../activity/metrics/viewer';
import { buildPlannedActivities } from '../../activity/planned-activities';
import {
  PulseReadSuperseded,
  PulseTransportUnavailable,
  trainingPulseReader,
} from '../../activity/pulse/training-pulse-reader';
import { buildComparisonRail } from '../../activity/rails/comparison-rail';
import { buildPeriodGroups } from '../../activity/rails/period-groups';
import { buildStatusRail } from '../../activity/rails/status-rail';
import { sessionHistory } from '../../activity/session-history';
import type { SessionRecords } from '../../activity/session-records';
import { sessionRecordsService } from '../../activity/session-records-service';
import { ReadScope, sessionPremises, withOneRetry } from '../../analytics/read-scope';
import { heavyTurn } from '../../heavy-turn';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { analyticsReadCancellation } from '../analytics/read-failure';
import { BaseIpcHandler } from '../base-ipc-handler';
import { labelled } from '../failure';
import type { RequestTable } from '../request-table';
import {
  calendarRequest,
  comparisonRequest,
  contractRequest,
  detailRequest,
  feedRequest,
  instantMs,
  metricBandsRequest,
  metricDetailRequest,
  metricEntriesRequest,
  nightStagesRequest,
  periodGroupsRequest,
  plannedRequest,
  pulseRequest,
  sessionHistoryRequest,
} from './activity-arguments';

interface OfClient {
  readonly clientUserId: string;
}

/**
 * Needs nothing but the client id, so the parsed arguments of different requests can be passed as
 * they are.
 */
const frameOf = ({ clientUserId }: OfClient) => clientFrame(mirrorReader, clientUserId);

/**
 * The time zone of the signed-in person, not of the client. It is undefined when the mirror has no
 * profile for that person.
 */
const readerZone = () => mirrorReader.get('profiles', mainSdkService.getUserId() ?? '')?.timezone;

/** Waits for the records first, so that everything else is read from one state of the mirror. */
async function withRecords<Args extends OfClient, Result>(
  build: (client: ClientFrame, args: Args, records: SessionRecords) => Result,
  args: Args,
): Promise<Result> {
  const records = await sessionRecordsService.sessionPersonalRecords(args.clientUserId);
  // The cockpit sends three such requests at once, which wait for the same records.
  await heavyTurn();
  // The frame is taken after both waits and used in the same synchronous step. Taken earlier, it
  // could describe an older state of the mirror than the one that build reads, because a sync may
  // write during a wait.
  return build(frameOf(args), args, records);
}

/**
 * The frame and the viewer are made inside the callback, so a second attempt gets new ones instead
 * of those from the attempt that failed. The viewer comes from sessionViewer, and load should rely
 * on it rather than on the viewer fields in args, which are only what the page claims.
 */
const asViewer = <Args extends OfClient & MetricViewer, Result>(
  load: (
    sources: MetricSources,
    client: ClientFrame,
    viewer: Viewer,
    args: Args,
  ) => Promise<Result>,
  args: Args,
): Promise<Result> =>
  withOneRetry(new ReadScope(sessionPremises), async () =>
    load(metricSources, frameOf(args), sessionViewer(args), args),
  );

function failure(error: unknown, label: string): IpcFailure {
  if (error instanceof PulseTransportUnavailable) return { success: false, error: error.message };
  // Uses the code of the analytics reads that are cancelled, with its own reason, so a page can
  // handle both alike and still tell a changed cache from a changed identity.
  if (error instanceof PulseReadSuperseded) {
    return {
      success: false,
      error: error.message,
      code: ANALYTICS_READ_SUPERSEDED,
      details: { reason: 'cache' },
    };
  }
  // An ordinary error is no cancellation and falls through to the labelled failure, which carries
  // the label of the request.
  return (
    analyticsReadCancellation(error) ?? labelled('[ClientActivity] Read failed:')(error, label)
  );
}

export class ClientActivityIpcHandler extends BaseIpcHandler {
  /**
   * Each schema is a tuple, so it also fixes how many arguments a page may send. Entries without a
   * failure of their own leave their errors to the code that serves the table.
   */
  readonly requests: RequestTable = {
    clientActivityList: {
      label: 'Load activity feed',
      args: z.tuple([feedRequest]),
      run: ([args]) => withRecords(buildFeedPage, args),
      failure,
    },
    clientActivityDetail: {
      label: 'Load activity detail',
      args: z.tuple([detailRequest]),
      // Goes without withRecords: the builder takes no session records, so there is nothing to
      // wait for before the frame is read.
      run: ([args]) => buildActivityDetail(frameOf(args), args),
      failure,
    },
    clientActivityStatusRail: {
      label: 'Load client status',
      args: z.tuple([contractRequest]),
      run: ([args]) => buildStatusRail(frameOf(args), readerZone()),
      failure,
    },
    clientActivityComparisonRail: {
      label: 'Load period comparison',
      args: z.tuple([comparisonRequest]),
      run: ([args]) => withRecords(buildComparisonRail, args),
      failure,
    },
    clientActivityPeriodGroups: {
      label: 'Load period groups',
      args: z.tuple([periodGroupsRequest]),
      run: ([args]) => withRecords(buildPeriodGroups, args),
      failure,
    },
    clientActivityCalendarFacts: {
      label: 'Load calendar',
      args: z.tuple([calendarRequest]),
      run: ([args]) => calendarFacts(mirrorReader, args),
    },
    clientActivityPlanned: {
      label: 'Load planned activities',
      args: z.tuple([plannedRequest]),
      // The company comes from the session and stands after the spread, so a value in args could
      // not replace it.
      run: ([args]) =>
        buildPlannedActivities(frameOf(args), {
          ...args,
          companyId: mainSdkService.getEffectiveTenantId(),
        }),
      failure,
    },
    clientActivityMetricDetail: {
      label: 'Load metric detail',
      args: z.tuple([metricDetailRequest]),
      // A viewer or company that differs from the session's is not answered for. The read ends as
      // superseded, with the reason 'identity'.
      run: ([args]) => asViewer(loadMetricDetail, args),
      failure,
    },
    clientActivityNightStages: {
      label: 'Load sleep stages',
      args: z.tuple([nightStagesRequest]),
      run: ([args]) => asViewer(loadNightStages, args),
      failure,
    },
    clientActivityMetricBands: {
      label: 'Load metric bands',
      args: z.tuple([metricBandsRequest]),
      run: ([args]) => asViewer(loadMetricBands, args),
      failure,
    },
    clientActivityMetricEntries: {
      label: 'Load measurements',
      args: z.tuple([metricEntriesRequest]),
      run: ([args]) => metricEntriesPage(mirrorReader, args),
    },
    clientActivitySessionHistory: {
      label: 'Load workout sessions',
      args: z.tuple([sessionHistoryRequest]),
      run: ([{ clientUserId, limit }]) => sessionHistory(mirrorReader, clientUserId, limit),
    },
    clientActivityHeartRate: {
      label: 'Load heart rate',
      args: z.tuple([pulseRequest]),
      // fromMs and toMs are NaN when the page sent no usable number, so the reader must not expect
      // finite bounds.
      run: ([args]) => trainingPulseReader.read(args),
      failure,
    },
    clientActivityHeartRatePoint: {
      label: 'Load heart rate reading',
      args: z.tuple([pulseRequest, instantMs]),
      // The instant is an argument of its own beside the range, and it can be NaN as well.
      run: ([args, atMs]) => trainingPulseReader.point(args, atMs),
      failure,
    },
  };
}
