/*
 * Reports what a trainer did and how the trainer's time was spent, read from the local mirror and,
 * for time, from the server's screen-time records first. Both public methods take a fresh
 * `ReadScope`, build a caseload of contracts, client names and conversations under it, derive the
 * figures, and check the scope before returning. The time report uses a caseload only when the
 * server yields no usable rows; then logged sessions and message times stand in. The service keeps
 * nothing between calls.
 */
import type { StaffActivityFilters, StaffActivityResult } from '@shared/analytics/staff-reports';
import {
  isFeatureArea,
  type TrainerActionsReport,
  type TrainerTimeReport,
} from '@shared/analytics/trainer-reports';
import { groupBy } from '@shared/core/group-by';
import { DAY_MS } from '@shared/days/civil-day';
import { CALLED_OFF } from '@shared/training/session-status';
import { z } from 'zod';
import { type MirrorReader, mirrorReader } from '../../persistence/reader/mirror-reader';
import { buildConversationClientMap } from '../client-conversations';
import { assignedContracts, clientIdsOf } from '../portfolio/portfolio-clients';
import { type ReadPremises, ReadScope, sessionPremises } from '../read-scope';
import { queryStaffActivity } from '../server/staff-client';
import { SlicedReader } from '../sliced-reader';
import { actionsReport } from './actions-report';
import { type Caseload, sentMessages } from './caseload';
import { estimateChatMinutes, type TimeSpent, timeReport } from './time-report';

/**
 * Applied in two ways: as calendar days back from the clock for recorded time, and as multiples of
 * `DAY_MS` back from the caseload's `now` for the estimate.
 */
const WINDOW_DAYS = 30;

export class TrainerActivityService {
  constructor(
    private readonly reader: MirrorReader,
    private readonly premises: ReadPremises,
    private readonly screenTime: (filters: StaffActivityFilters) => Promise<StaffActivityResult>,
  ) {}

  /**
   * The scope is created before the first read and checked after the last await, so if
   * `assertCurrent` throws, the finished report is discarded instead of returned.
   */
  async computeTrainerActions(trainerId: string, companyId: string): Promise<TrainerActionsReport> {
    const scope = new ReadScope(this.premises);
    const report = await actionsReport(await this.#caseload(scope, trainerId, companyId));
    scope.assertCurrent();
    return report;
  }

  /** The screen time that the server has recorded, or else an estimate from the mirror. */
  async computeTrainerTime(trainerId: string, companyId: string): Promise<TrainerTimeReport> {
    // A single usable row is enough to skip the estimate. The two sources are never mixed, and the
    // last argument of `timeReport` tells which one was used.
    const tracked = await this.#trackedTime(trainerId);
    if (tracked.length > 0) return timeReport(trainerId, tracked, true);
    const scope = new ReadScope(this.premises);
    const estimated = await estimatedTime(await this.#caseload(scope, trainerId, companyId));
    scope.assertCurrent();
    return timeReport(trainerId, estimated, false);
  }

  /** Empty when offline, and for trainers, to whom the server doesn't show screen time. */
  async #trackedTime(userId: string): Promise<TimeSpent[]> {
    const to = new Date();
    const from = new Date(to);
    // `setDate` accepts zero and negative days and rolls back over the month: from 10 March in a
    // common year, day -20 is 8 February.
    from.setDate(to.getDate() - WINDOW_DAYS);
    const window = { from: from.toISOString(), to: to.toISOString() };
    // A failed request becomes null and then an empty list, so the caller falls back to the
    // estimate instead of failing.
    const result = await this.screenTime({ ...window, bucket: 'day', userId }).catch(() => null);
    return (result?.rows ?? []).flatMap(
      ({ feature_area: area, total_seconds, bucket, client_id }) => {
        // The first bucket may start before the window does.
        if (!isFeatureArea(area) || Date.parse(bucket) < from.getTime()) return [];
        // The server counts seconds and the report minutes: 5400 becomes 90. A missing client
        // becomes null, so the time still counts.
        return { area, minutes: total_seconds / 60, clientId: client_id ?? null };
      },
    );
  }

  /**
   * Each step feeds the next: contracts give the client ids, these give the names, and the names
   * decide whose conversations are mapped.
   */
  async #caseload(scope: ReadScope, trainerId: string, companyId: string): Promise<Caseload> {
    const read = new SlicedReader(this.reader, scope);
    const contracts = assignedContracts(this.reader, [trainerId], companyId);
    // A client whose profile the mirror lacks yields no row, and so is absent from the names and
    // from the estimate. One without a name stays, with an empty string.
    const profiles = await read.over(clientIdsOf(contracts), (id, reader) =>
      reader.rows('profiles', { where: { id } }).map((p) => [p.id, p.full_name ?? ''] as const),
    );
    // A Map keeps its insertion order, so sorting first makes everything that walks `names` go
    // alphabetically.
    const names = new Map(profiles.sort(([, a], [, b]) => a.localeCompare(b)));
    const conversations = await buildConversationClientMap(read, names.keys());
    return { trainerId, now: this.reader.knownUntil(), contracts, names, conversations, read };
  }
}

/** The sessions that the trainer logged, and the time spent writing to clients. */
async function estimatedTime(caseload: Caseload): Promise<TimeSpent[]> {
  const { trainerId, now, names, conversations, read } = caseload;
  const since = new Date(now - WINDOW_DAYS * DAY_MS).toISOString();
  // Spread into the query below, which adds the client and the trainer; a session logged by
  // someone else doesn't count.
  const held = { started_at: { gte: since }, status: { notIn: CALLED_OFF } };
  // In SQLite `total` gives 0 where every duration is null, and `HAVING` then drops that client.
  const sessions = await read.over(names.keys(), (user_id, reader) =>
    reader.aggregate({
      from: { workout_sessions: { ...held, user_id, created_by: trainerId } },
      sql: `SELECT user_id AS clientId, total(duration_minutes) AS minutes FROM workout_sessions
        GROUP BY 1 HAVING minutes > 0`,
      row: z.object({ clientId: z.string(), minutes: z.number() }),
    }),
  );
  const messages = groupBy(await sentMessages(caseload, since), (m) => m.conversationId);
  const chats = [...messages].flatMap(([conversationId, sent]) => {
    // The members of a group share its time, so that the clients add up to the total.
    const clientIds = conversations.get(conversationId) ?? [];
    // 30 minutes in a group of three clients give 10 each. With no known client the division by
    // zero does no harm, since mapping an empty list yields nothing.
    const minutes = estimateChatMinutes(sent.map(({ at }) => at)) / clientIds.length;
    return clientIds.map((clientId): TimeSpent => ({ area: 'communication', clientId, minutes }));
  });
  return [...sessions.map((s): TimeSpent => ({ area: 'session_delivery', ...s })), ...chats];
}

export const trainerActivityService = new TrainerActivityService(
  mirrorReader,
  sessionPremises,
  queryStaffActivity,
);
