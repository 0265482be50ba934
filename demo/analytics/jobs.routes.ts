/*
 * Lets staff submit analyses of a client, and lets callers list, read and cancel their own jobs.
 * The handlers share one queue, and reading from it also advances the jobs that are due. Jobs
 * leave through `shown`, which strips the queue's own due time and filters the result by what the
 * client shares at that moment, so the stored result can hold more than the answer does.
 */
import { analyticsJobTypeSchema } from '@shared/analytics/analytics-jobs';
import { asArray, asRecord, isText } from '@shared/core/guards';
import { badRequest, notFound, Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText, record } from '../http/request';
import { route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily } from '../route-family';
import { withheldMetrics } from './client-series';
import { JobQueue, type StoredJob } from './job-queue';
import { assertStaff } from './presets.routes';

/** The metrics that an entry of a result is about. */
function metricsOf(entry: unknown): string[] {
  // An entry can name one metric, a pair, or several under `metricRefs`, whose values carry the
  // name in `key`.
  const { metricKey, metricKeyA, metricKeyB, metricRefs } = asRecord(entry);
  const named = Object.values(asRecord(metricRefs)).map((ref) => asRecord(ref).key);
  return [metricKey, metricKeyA, metricKeyB, ...named].filter(isText);
}

/** Analyses that run in the background. Every submission is computed from the current rows. */
export const routes: RouteFamily = (parts) => {
  const queue = new JobQueue(parts);

  /** Consent is checked again now: it may have been withdrawn since the job ran. */
  function shown(caller: Caller, { dueAt: _, result, ...job }: StoredJob) {
    if (result === undefined) return job;
    // The row itself is not used; the call is here for what it throws when the caller cannot reach
    // the client.
    parts.reach.row(caller, 'profiles', job.clientId);
    const asked = asArray(job.config.metricKeys).filter(isText);
    const withheld = withheldMetrics(parts, caller, job.clientId, asked);
    // One withheld metric is enough to drop an entry: with B withheld, the pair of A and B goes,
    // while an entry on A alone stays.
    const isShared = (entry: unknown) => !metricsOf(entry).some((key) => withheld.includes(key));
    const fields = Object.entries(asRecord(result)).map(([name, value]) => {
      if (!Array.isArray(value)) return [name, value];
      const entries = value.filter(isShared);
      // A list with nothing left becomes null, as does one that was empty before.
      return [name, entries.length > 0 ? entries : null];
    });
    return { ...job, result: Object.fromEntries(fields) };
  }

  // Searches only the caller's own list, so another user's job id is answered like an unknown one.
  function jobOf(caller: Caller, id: string | undefined): StoredJob {
    const job = queue.jobsOf(caller).find((each) => each.id === id);
    if (!job) throw notFound('Job');
    return job;
  }

  return [
    route('POST /api/v1/analytics/jobs', ({ request, caller }) => {
      assertStaff(caller);
      const body = request.json();
      const client = parts.reach.row(caller, 'profiles', nonEmptyText(body, 'clientId'));
      const jobType = analyticsJobTypeSchema.safeParse(body.jobType).data;
      if (!jobType) throw badRequest('Unknown job type');
      const job = queue.submit(caller, String(client.id), jobType, record(body, 'config'));
      return json({ job: shown(caller, job) }, 202);
    }),

    route('GET /api/v1/analytics/jobs', ({ caller }) => {
      // With the result taken out, `shown` returns early, so the list needs no consent check per
      // job.
      const jobs = queue.jobsOf(caller).map((job) => shown(caller, { ...job, result: undefined }));
      return json({ jobs: jobs.length > 0 ? jobs : null });
    }),

    route('GET /api/v1/analytics/jobs/:id', ({ params, caller }) =>
      json({ job: shown(caller, jobOf(caller, params.id)) }),
    ),

    route('DELETE /api/v1/analytics/jobs/:id', ({ params, caller }) => {
      // `jobOf` steps due jobs first, so from 2500 ms after its submission a job counts as
      // started, even if nobody looked in between.
      const { id, status } = jobOf(caller, params.id);
      if (status !== 'pending') throw new Refusal(409, 'CONFLICT', 'The job has already started');
      queue.cancel(caller, id);
      return noContent;
    }),
  ];
};
