/*
 * Groups the clients of a team by the month they joined and follows each group to the present. The
 * cohorts give today's state, the retention one entry per month since joining. Both count as
 * remaining whoever has a contract on the day in question.
 */
import type { CohortResult } from '@shared/analytics/company-jobs';
import { groupBy } from '@shared/core/group-by';
import { mean } from '@shared/core/numbers';
import { dayCount, dayParts, earlierDay, ymdUtc } from '@shared/days/civil-day';
import type { Contract, Team } from './team';

const DAYS_A_MONTH = 30.4;

/**
 * Numbers months consecutively across years: March 2024 is 2024 * 12 + 2 = 24290.
 */
const monthIndex = (day: string) => dayParts(day).year * 12 + dayParts(day).month - 1;
/**
 * Day 0 of the following month is the last day of this one, so 24290 gives 2024-03-31.
 */
const lastDayOfMonth = (index: number) =>
  ymdUtc(Date.UTC(Math.floor(index / 12), (index % 12) + 1, 0));

/** Who joined in each of the last months, and how many of them were left at each month's end. */
export function cohortResult(team: Team, months: number): CohortResult {
  const { today } = team;
  const current = monthIndex(today);
  const byMonth = groupBy([...team.clients.values()], (contracts) => {
    const joined = team.joinedOn(contracts);
    // NaN fails the comparison below, which drops clients without a joining day or with one still
    // ahead.
    return joined && joined <= today ? monthIndex(joined) : Number.NaN;
  });
  const cohorts = [...byMonth]
    .filter(([month]) => month > current - months)
    .sort(([a], [b]) => a - b)
    .map(([month, clients]) => ({ label: lastDayOfMonth(month).slice(0, 7), month, clients }));

  const remaining = (clients: readonly (readonly Contract[])[], day: string) =>
    clients.filter((contracts) => team.hasContractOn(day, contracts)).length;
  // A contract without a start yields an empty list and stays out of the mean.
  const lengthOf = (contract: Contract) => {
    const term = team.termOf(contract);
    return term?.from ? dayCount(term.from, term.to ?? today) / DAYS_A_MONTH : [];
  };

  return {
    cohorts: cohorts.map(({ label, clients }) => {
      const activeClients = remaining(clients, today);
      return {
        cohortMonth: label,
        totalClients: clients.length,
        activeClients,
        churnedClients: clients.length - activeClients,
        retentionRate: activeClients / clients.length,
        avgContractMonths: mean(clients.flat().flatMap(lengthOf)) ?? 0,
      };
    }),
    retention: Object.fromEntries(
      cohorts.map(({ label, month, clients }) => [
        label,
        Array.from({ length: current - month + 1 }, (_, monthsSinceStart) => {
          // The current month hasn't ended yet, so its entry is counted as of today.
          const day = earlierDay(lastDayOfMonth(month + monthsSinceStart), today);
          const clientsRemaining = remaining(clients, day);
          const retentionRate = clientsRemaining / clients.length;
          const clientsTotal = clients.length;
          return { monthsSinceStart, retentionRate, clientsRemaining, clientsTotal };
        }),
      ]),
    ),
  };
}
