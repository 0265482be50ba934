/*
 * Builds the two pillars of a client's insights, riverezu and belastung, from one shared fetch of
 * rows. The score comes first, since both modes need it. A summary stops there with an empty load,
 * and only the full view goes on to query the external workouts and pass them on with the
 * sessions.
 */
import { BELASTUNG_LOAD_DAYS, buildBelastung } from '@shared/analytics/belastung';
import type { InsightsPillarsPayload } from '@shared/analytics/client-analytics';
import type { JobReads } from '../job-reads';
import { fetchRiverezuData, type Subject } from './consistency-rows';
import { ConsistencySampler } from './consistency-sampler';
import { between, daysBefore, isoInstant } from './time-spans';

/** `summaryOnly` is for a row of tiles: the score without its trend, and no load history. */
export async function computePillars(
  reads: JobReads,
  subject: Subject,
  summaryOnly: boolean,
): Promise<InsightsPillarsPayload> {
  const rows = await fetchRiverezuData(reads, subject);
  // Undefined leaves the length of the trend to the sampler.
  const riverezu = new ConsistencySampler(rows).buildRiverezuPillar(summaryOnly ? 0 : undefined);
  if (summaryOnly) return { belastung: buildBelastung({ sessions: [], recordings: [] }), riverezu };

  const { clientId, now, timeZone } = subject;
  const since = daysBefore(now, BELASTUNG_LOAD_DAYS);
  const recordings = await reads.optionalRows('external_workouts', {
    user_id: clientId,
    started_at: { gte: isoInstant(since) },
  });
  // Those that only a watch recorded are among the sessions, too.
  const recorded = new Set(recordings.map(({ id }) => id));
  // A session with the id of a recording is dropped, or its load would count twice.
  const sessions = between(rows.workoutSessions, since)
    .filter(({ id }) => !recorded.has(id))
    .map((session) => ({ ...session, started_at: isoInstant(session.at) }));
  return { belastung: buildBelastung({ sessions, recordings, timeZone, now }), riverezu };
}
