/*
 * Cuts one page out of a loaded roster without reading the store. The search comes first, then the
 * restriction to own clients, then the page; substitutions are evaluated for the instant passed in
 * and added to the clients on the page.
 */
import type { ClientRosterQuery, ClientRosterResult } from '@shared/clients/roster';
import { containsText } from '@shared/text/contains-text';
import type { Roster } from './load-roster';

/** Names by id of the colleagues for whom the caller substitutes at this instant. */
function absentTrainers({ substitutions }: Roster, now: number): Map<string, string> {
  // Compared as text, which works for times in this same UTC form: an end of
  // 2026-06-15T12:01:00.000Z is over at 12:02.
  const instant = new Date(now).toISOString();
  return new Map(
    substitutions
      .filter(({ starts, ends }) => starts <= instant && ends >= instant)
      .map(({ absentId, name }) => [absentId, name]),
  );
}

/** The names of each covered client's absent trainers. */
function coveredClients(roster: Roster, absent: ReadonlyMap<string, string>) {
  const covered = new Map<string, Set<string>>();
  for (const { clientId, trainerId } of roster.activeClientTrainers) {
    const name = absent.get(trainerId);
    // A set, because several assignments may lead to the same absent trainer for one client.
    if (name !== undefined) covered.set(clientId, (covered.get(clientId) ?? new Set()).add(name));
  }
  return covered;
}

/** Shares no object with the roster, which may be cached. */
export function rosterPage(
  roster: Roster,
  { search = '', onlyMine, offset = 0, limit = Infinity }: ClientRosterQuery,
  now: number,
): ClientRosterResult {
  const matching = roster.items.filter(({ firstName, lastName, email }) =>
    containsText(search, `${firstName} ${lastName}`, email),
  );
  // Taken whether or not `onlyMine` is set, so the totals for own and other clients stay the same
  // when that filter is switched.
  const mine = matching.filter(({ isMine }) => isMine);
  const filtered = onlyMine ? mine : matching;
  const absent = absentTrainers(roster, now);
  const covered = coveredClients(roster, absent);
  // Without a limit, the slice runs to the end; an offset past the end gives no items but
  // unchanged totals.
  return {
    items: filtered.slice(offset, offset + limit).map((item) => {
      const names = covered.get(item.id);
      return {
        ...item,
        trainers: item.trainers.map((trainer) => ({ ...trainer })),
        ...(names && { substitutingForNames: [...names] }),
      };
    }),
    total: filtered.length,
    companyTotal: roster.items.length,
    matchingTotal: matching.length,
    myTotal: mine.length,
    otherTotal: matching.length - mine.length,
    absentTrainerNames: [...absent].map(([id, name]) => ({ id, name })),
  };
}
