/*
 * Gets a session's heart rate from the server, either as a whole curve or as the reading nearest
 * to one instant. Both go through `#run`, which checks the viewer, ends an earlier query of the
 * same name and sets one time limit; within it the settings are asked first and the data only if
 * they allow it. Each download is tied to the account captured at the start and dropped if that
 * has changed. Transport failures and superseded queries are thrown, while unusable answers become
 * null, which a curve shows as `unavailable`.
 */
import {
  classifySessionHr,
  type HeartRateReading,
  type SessionHeartRateIpcArgs,
  type SessionHeartRatePoint,
  type SessionHeartRateResult,
} from '@shared/activity/session-hr';
import { DAY_MS } from '@shared/days/civil-day';
import { type ApiEndpoint, ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { boundedText, fetchMetrics, type MetricFetch } from '../../metrics/metric-fetch';
import {
  currentMetricReadContext,
  isSameContext,
  type MetricReadContext,
  serverUrl,
} from '../../metrics/read-context';
import { resolveEndpoint } from '../../server-address';
import {
  POINT_TOLERANCE_SECONDS,
  pulseCurve,
  pulsePoint,
  pulseSeries,
  pulseSettings,
} from './pulse-protocol';

const TIMEOUT_MS = 20_000;
const MAX_VIEW_BYTES = 512 * 1024;
const MAX_WINDOW_MS = DAY_MS;

export class PulseTransportUnavailable extends Error {
  override readonly message = 'Pulse transport unavailable';
}

export class PulseReadSuperseded extends Error {
  override readonly message = 'Superseded';
}

type Get = (endpoint: ApiEndpoint, query?: Record<string, string>) => Promise<unknown>;

/**
 * `undefined` means that the entitlement isn't known, which must not be shown as a refusal. A
 * session without a recording still counts as entitled.
 */
const ENTITLED = { available: true, not_recorded: true, withheld: false, unavailable: undefined };

function trackOf(
  { fromMs, toMs, sessionId }: SessionHeartRateIpcArgs,
  detailState: SessionHeartRateResult['detailState'],
  readings: readonly HeartRateReading[] = [],
): SessionHeartRateResult {
  const track = classifySessionHr({
    t0Ms: fromMs,
    t1Ms: toMs,
    sessionId,
    readings,
    entitled: ENTITLED[detailState],
  });
  return { ...track, truncated: false, reduced: true, detailState };
}

/** Checked again for every query: a consent may have been withdrawn since the last. */
const isAllowed = async (get: Get): Promise<boolean> =>
  pulseSettings.parse(await get(ApiEndpoints.staffClientPulseSettings)).detail_read_allowed;

/** Reads a session's heart rate from the server, when a page asks and never ahead of it. */
export class TrainingPulseReader {
  /**
   * The running query of each name. A new one aborts the entry it finds here and takes its place.
   */
  readonly #flights = new Map<string, AbortController>();

  constructor(
    private readonly context: () => MetricReadContext | null,
    private readonly request: MetricFetch = fetchMetrics,
  ) {}

  async read(args: SessionHeartRateIpcArgs): Promise<SessionHeartRateResult> {
    const { sessionId } = args;
    const span = args.toMs - args.fromMs;
    // Put as a negation so that NaN is refused too. A span of exactly one day passes.
    if (!(span > 0 && span <= MAX_WINDOW_MS)) return trackOf(args, 'unavailable');

    // Two sessions can be open side by side, each with its own curve.
    const track = await this.#run(`series:${sessionId}`, args, async (get) => {
      if (!(await isAllowed(get))) return trackOf(args, 'withheld');
      const series = pulseSeries.parse(await get(ApiEndpoints.staffSessionHeartRateSeries));
      // An answer about another session is dropped, and the null becomes `unavailable` below.
      if (series.session_id !== sessionId) return null;
      if (series.withheld || series.detail_state === 'withheld') return trackOf(args, 'withheld');
      if (series.detail_state === 'not_recorded') return trackOf(args, 'not_recorded');

      // Parsed only after the states above are dealt with, since a series without a curve would
      // fail this schema.
      const { started_at, points, summary } = pulseCurve.parse(series);
      const origin = Date.parse(started_at);
      // `t` counts from the curve's own start, not from `fromMs`: with a start at 09:00:00, a `t`
      // of 60 is 09:01:00.
      const readings = points.map(({ t, bpm }) => ({ atMs: origin + t * 1000, bpm, sessionId }));
      return { ...trackOf(args, 'available', readings), truncated: series.truncated, summary };
    });
    return track ?? trackOf(args, 'unavailable');
  }

  /** The one reading closest to an instant of the session. */
  async point(args: SessionHeartRateIpcArgs, atMs: number): Promise<SessionHeartRatePoint | null> {
    // Both ends of the session are included. An instant outside returns before `#run`, so it
    // doesn't end a point query under way.
    if (!(atMs >= args.fromMs && atMs <= args.toMs)) return null;
    // The name leaves out the session, so at most one point query goes on at a time across all
    // sessions.
    return this.#run('point', args, async (get) => {
      if (!(await isAllowed(get))) return null;
      const query = {
        at: new Date(atMs).toISOString(),
        tolerance_seconds: String(POINT_TOLERANCE_SECONDS),
      };
      const { session_id, point } = pulsePoint.parse(
        await get(ApiEndpoints.staffSessionHeartRatePoint, query),
      );
      const isNear =
        Math.abs(Date.parse(point.measured_at) - atMs) <= POINT_TOLERANCE_SECONDS * 1000;
      return session_id === args.sessionId && isNear
        ? { measuredAt: point.measured_at, bpm: point.bpm }
        : null;
    });
  }

  /**
   * Ends the earlier query of the same name. Only a failure that is worth another try is thrown: an
   * unusable response, or one for an account that has changed meanwhile, gives null.
   */
  async #run<T>(
    name: string,
    args: SessionHeartRateIpcArgs,
    work: (get: Get) => Promise<T | null>,
  ): Promise<T | null> {
    const context = this.context();
    if (!context) return null;
    const { actor, company } = context;
    // A viewer or company that the page leaves out matches by default. A mismatch returns before
    // any earlier query is aborted.
    if ((args.viewerUserId || actor) !== actor || (args.companyId || company) !== company)
      return null;

    const flight = new AbortController();
    // The reason stays on the aborted signal, and the catch below uses it to tell this abort from
    // the timeout.
    this.#flights.get(name)?.abort(new PulseReadSuperseded());
    this.#flights.set(name, flight);
    // One limit covers the settings and the data together. `unref` lets the process exit while the
    // timer is pending.
    const timeout = setTimeout(() => flight.abort(), TIMEOUT_MS).unref();
    const params = { user_id: args.clientUserId, session_id: args.sessionId };
    try {
      return await work((endpoint, query) => {
        const search = query ? `?${new URLSearchParams(query)}` : '';
        return this.#json(context, resolveEndpoint(endpoint, params) + search, flight.signal);
      });
    } catch (error) {
      // Has to come first: an aborted download arrives here as `PulseTransportUnavailable` and
      // would pass for a failure worth another try.
      if (flight.signal.reason instanceof PulseReadSuperseded) throw flight.signal.reason;
      if (error instanceof PulseTransportUnavailable && isSameContext(context, this.context()))
        throw error;
      return null;
    } finally {
      clearTimeout(timeout);
      // A superseded query may finish after its successor has started. Without the comparison it
      // would remove the successor's controller, and the next query could no longer abort that
      // one.
      if (this.#flights.get(name) === flight) this.#flights.delete(name);
    }
  }

  async #json(context: MetricReadContext, path: string, signal: AbortSignal): Promise<unknown> {
    // Whatever fails during the download, a bad status or the timeout included, becomes the one
    // error that `#run` may pass on. The plain errors thrown below end as null there.
    const text = await this.#download(context, path, signal).catch((cause: unknown) => {
      throw new PulseTransportUnavailable(undefined, { cause });
    });
    if (text === null) throw new Error('Pulse response exceeds view budget');
    if (!isSameContext(context, this.context()))
      throw new Error('Pulse account changed or view superseded');
    return JSON.parse(text);
  }

  async #download(context: MetricReadContext, path: string, signal: AbortSignal) {
    const response = await this.request(serverUrl(context, path), signal);
    if (!response.ok) throw new Error(`API ${response.status}`);
    const text = await boundedText(response, MAX_VIEW_BYTES);
    // Catches an abort that came while the body was being read, even if the text arrived complete.
    signal.throwIfAborted();
    return text;
  }
}

export const trainingPulseReader = new TrainingPulseReader(currentMetricReadContext);
