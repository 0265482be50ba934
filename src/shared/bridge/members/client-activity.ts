import { request } from '../member';

/** The read models behind one client's cockpit, calendar and metric pages. */
export const clientActivityMembers = {
  clientActivityList: request<[query: unknown], unknown>('clientActivity:list'),
  clientActivityDetail: request<[query: unknown], unknown>('clientActivity:detail'),
  clientActivityStatusRail: request<[query: unknown], unknown>('clientActivity:statusRail'),
  clientActivityComparisonRail: request<[query: unknown], unknown>('clientActivity:comparisonRail'),
  clientActivityPeriodGroups: request<[query: unknown], unknown>('clientActivity:periodGroups'),
  clientActivityPlanned: request<[query: unknown], unknown>('clientActivity:plannedActivities'),
  clientActivityMetricDetail: request<[query: unknown], unknown>('clientActivity:metricDetail'),
  clientActivityMetricBands: request<[query: unknown], unknown>('clientActivity:metricBands'),
  clientActivityHeartRate: request<[query: unknown], unknown>('clientActivity:sessionHeartRate'),
  clientActivityHeartRatePoint: request<[query: unknown, atMs: number], unknown>(
    'clientActivity:sessionHeartRatePoint',
  ),
};
