import type { ActivityDetail, ActivityDetailArgs } from '../../activity/activity-detail';
import type {
  ActivityListArgs,
  ActivityListResult,
  ClientContractArgs,
} from '../../activity/activity-feed';
import type { CalendarFacts, CalendarFactsArgs } from '../../activity/calendar-facts';
import type { ComparisonRailArgs, ComparisonRailResult } from '../../activity/comparison-rail';
import type { MetricBandsArgs, MetricBandsResult } from '../../activity/metric-bands';
import type {
  MetricDetailArgs,
  MetricDetailEntry,
  MetricDetailResult,
  NightStagesArgs,
} from '../../activity/metric-detail';
import type { MetricEntriesArgs, MetricEntriesResult } from '../../activity/metric-entries';
import type {
  ActivityPeriodGroupsArgs,
  ActivityPeriodGroupsResult,
} from '../../activity/period-groups';
import type {
  PlannedActivitiesArgs,
  PlannedActivitiesResult,
} from '../../activity/planned-activities';
import type {
  SessionHeartRateIpcArgs,
  SessionHeartRatePoint,
  SessionHeartRateResult,
} from '../../activity/session-hr';
import type { StatusRailResult } from '../../activity/status-rail';
import type { SessionListItem } from '../../training/session-views';
import { request } from '../member';

/** The read models behind one client's cockpit, calendar and metric pages. */
export const clientActivityMembers = {
  clientActivityList: request<[query: ActivityListArgs], ActivityListResult>('clientActivity:list'),
  clientActivityDetail: request<[query: ActivityDetailArgs], ActivityDetail>(
    'clientActivity:detail',
  ),
  clientActivityStatusRail: request<[query: ClientContractArgs], StatusRailResult>(
    'clientActivity:statusRail',
  ),
  clientActivityComparisonRail: request<[query: ComparisonRailArgs], ComparisonRailResult>(
    'clientActivity:comparisonRail',
  ),
  clientActivityPeriodGroups: request<
    [query: ActivityPeriodGroupsArgs],
    ActivityPeriodGroupsResult
  >('clientActivity:periodGroups'),
  clientActivityCalendarFacts: request<[query: CalendarFactsArgs], CalendarFacts>(
    'clientActivity:calendarFacts',
  ),
  clientActivityPlanned: request<[query: PlannedActivitiesArgs], PlannedActivitiesResult>(
    'clientActivity:plannedActivities',
  ),
  clientActivityMetricDetail: request<[query: MetricDetailArgs], MetricDetailResult>(
    'clientActivity:metricDetail',
  ),
  clientActivityNightStages: request<[query: NightStagesArgs], readonly MetricDetailEntry[]>(
    'clientActivity:nightStages',
  ),
  clientActivityMetricBands: request<[query: MetricBandsArgs], MetricBandsResult>(
    'clientActivity:metricBands',
  ),
  clientActivityMetricEntries: request<[query: MetricEntriesArgs], MetricEntriesResult>(
    'clientActivity:metricEntries',
  ),
  clientActivitySessionHistory: request<
    [query: { clientUserId: string; limit?: number | undefined }],
    readonly SessionListItem[]
  >('clientActivity:sessionHistory'),
  clientActivityHeartRate: request<[query: SessionHeartRateIpcArgs], SessionHeartRateResult>(
    'clientActivity:sessionHeartRate',
  ),
  clientActivityHeartRatePoint: request<
    [query: SessionHeartRateIpcArgs, atMs: number],
    SessionHeartRatePoint | null
  >('clientActivity:sessionHeartRatePoint'),
};
