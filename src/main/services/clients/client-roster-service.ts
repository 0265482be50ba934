/*
 * Answers roster queries for the signed-in staff member from a roster kept in memory. Each request
 * checks the session and the page, lets the memo supply or load the roster for the current scope,
 * and cuts the answer from it with `rosterPage`.
 */
import type { ClientRosterQuery, ClientRosterResult } from '@shared/clients/roster';
import { localDay } from '@shared/days/client-day';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { type MemoStore, ReadMemo } from '../persistence/reader/read-memo';
import type { ReaderStore } from '../persistence/reader/reader-store';
import { sdkStorage } from '../persistence/sdk-storage';
import { type SessionIdentity, sessionIdentity } from '../sdk/session-identity';
import { loadRoster, ROSTER_TABLES, type Roster } from './load-roster';
import { rosterPage } from './roster-page';

/**
 * Also refuses fractions, NaN and Infinity, so 1.5 fails as an offset.
 */
const isAtLeast = (value: number, least: number) => Number.isSafeInteger(value) && value >= least;

/** Loads the roster once for each state of the mirror; searches and pages then run in memory. */
export class ClientRosterService {
  readonly #memo: ReadMemo<Roster>;

  constructor(
    private readonly store: ReaderStore & MemoStore,
    private readonly identity: () => SessionIdentity,
    private readonly clock: () => number,
  ) {
    this.#memo = new ReadMemo(store, ROSTER_TABLES);
  }

  async getRoster(query: ClientRosterQuery = {}): Promise<ClientRosterResult> {
    const { userId, companyId, roles } = this.identity();
    // The mirror must belong to the same user as the session. Otherwise the kept roster is dropped
    // before the error.
    if (!userId || !companyId || !hasStaffRole(roles) || this.store.getMirrorOwner() !== userId) {
      this.clearCache();
      throw new Error('Company session is unavailable');
    }
    // These defaults only serve the check; `rosterPage` gets the original query, where a missing
    // limit means no limit.
    const { offset = 0, limit = 1 } = query;
    if (!isAtLeast(offset, 0) || !isAtLeast(limit, 1)) throw new Error('Invalid roster page');
    const now = this.clock();
    const today = localDay(now) ?? '';
    // The day is part of the scope because the standing of contracts depends on it: a roster
    // loaded yesterday must not answer today.
    const scope = JSON.stringify([userId, companyId, roles, today]);
    const roster = await this.#memo.readInSteps(scope, now, () =>
      loadRoster(new MirrorReader(this.store), companyId, userId, today),
    );
    return rosterPage(roster, query, now);
  }

  clearCache(): void {
    this.#memo.clearCache();
  }
}

export const clientRosterService = new ClientRosterService(sdkStorage, sessionIdentity, Date.now);
