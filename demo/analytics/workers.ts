/*
 * Maps each supported job type to the function that computes its result. Trend, correlation and
 * dashboard jobs share one path: check the configuration, load the client's series, analyse them.
 * Cohort and funnel jobs work on the caller's team instead and leave the job's client id unused. A
 * type without an entry is allowed here, and the queue then marks its job as failed.
 */
import type { AnalyticsJobType } from '@shared/analytics/analytics-jobs';
import { MAX_ANALYSIS_METRICS } from '@shared/analytics/job-results';
import type { UnknownRecord } from '@shared/core/guards';
import { z } from 'zod';
import type { Caller } from '../people/caller';
import { cohortResult } from '../reports/cohorts';
import { funnelResult } from '../reports/funnel';
import { Team } from '../reports/team';
import type { ServerParts } from '../route-family';
import { correlationAnalysis, trendAnalysis } from './analyses';
import { type ClientSeries, clientSeries } from './client-series';

/** The configuration of a trend, a correlation and a dashboard analysis alike. */
const analysisConfig = z.object({
  metricKeys: z.array(z.string().min(1)).min(1).max(MAX_ANALYSIS_METRICS),
  rangeDays: z.int().min(1).max(366),
});

/** Computes a job's result. What it throws becomes the job's error message. */
export type Worker = (
  parts: ServerParts,
  caller: Caller,
  config: UnknownRecord,
  clientId: string,
) => object;

const overSeries =
  (analyse: (series: readonly ClientSeries[]) => object): Worker =>
  (parts, caller, config, clientId) => {
    // `safeParse` lets a short sentence replace the schema's detailed issues, since the thrown
    // text is stored as the job's error message.
    const { data } = analysisConfig.safeParse(config);
    if (!data) throw new Error('The configuration needs metricKeys and rangeDays');
    return analyse(clientSeries(parts, caller, clientId, data));
  };

const cohortConfig = z.object({ months: z.int().positive() });
const funnelConfig = z.object({ startDate: z.iso.date(), endDate: z.iso.date() });

export const WORKERS: { readonly [Type in AnalyticsJobType]?: Worker } = {
  trend: overSeries(trendAnalysis),
  correlation: overSeries(correlationAnalysis),
  dashboard: overSeries((series) => ({ ...correlationAnalysis(series), ...trendAnalysis(series) })),
  // Here `parse` throws by itself, so the job's error message lists the schema's issues.
  cohort: ({ database }, caller, config) =>
    cohortResult(new Team(database, caller), cohortConfig.parse(config).months),
  funnel({ database }, caller, config) {
    const { startDate, endDate } = funnelConfig.parse(config);
    return funnelResult(new Team(database, caller), startDate, endDate);
  },
};
