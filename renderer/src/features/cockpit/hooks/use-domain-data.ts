/** What the domain cards read from the mirror beyond the rails. */

import { withUnjudgedDays } from '@shared/contracts/day-overrides';
import { dayCount } from '@shared/days/civil-day';
import { valuesByDay } from '@shared/metrics/day-values';
import type { MetricDayValue } from '@shared/metrics/series';
import { makeNutritionTargetResolver } from '@shared/nutrition/nutrition-day';
import { useMemo } from 'react';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useHabitCalendar } from '@/features/habits/hooks/use-habit-calendar';
import { useHabitsForUser } from '@/features/habits/hooks/use-habits';
import { toHabitCompletionVM } from '@/features/habits/lib/habit-records';
import { useClientNutritionEntries } from '@/features/nutrition/hooks/use-client-nutrition-entries';
import {
  averageNutritionTargets,
  nutritionOverridesOf,
  splitNutritionPlans,
} from '@/features/nutrition/lib/day-targets';
import { useCalendarOf } from '@/hooks/use-calendar-of';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientGoals } from '@/hooks/use-client-goals';
import { useClientPlanRows } from '@/hooks/use-client-plan-rows';
import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useLastKnownDay } from '@/hooks/use-unknown-days';
import { whereDays, whereEquals, whereIn, whereMissing } from '@/lib/query/filters';
import { combineReads } from '@/lib/query/read-state';
import { goalSummary, habitWindowRows, surveyWindowSummary } from '../lib/domain-rows';
import {
  type DayWindow,
  loggedDaysOf,
  macrosAgainstTargets,
  macroWindowSummary,
  mealGroupTotals,
} from '../lib/domain-summary';

const PAGE_SIZE = 1000;
/**
 * One shared empty array. A literal `[]` as the default would be a new value on each render and
 * make the memo in `useDomainNutrition` run every time while there are no plans.
 */
const NONE: readonly never[] = [];

/**
 * An undefined `window` means that the days are not known yet. The hooks below then hold back
 * their diary, completion and survey reads and do not ask for an unlimited range.
 */
export interface DomainScope {
  readonly clientId: string;
  readonly window: DayWindow | undefined;
}

/** Over whole days, since the means stand beside a day's targets. */
export function useDomainNutrition(
  { clientId, window }: DomainScope,
  activeEnergy?: readonly MetricDayValue[],
) {
  const lastDay = useLastKnownDay(clientId);
  // Without a window no client id is passed either, so the diary is not requested with open ends.
  const diary = useClientNutritionEntries(window && clientId, {
    startDate: window?.start,
    endDate: window?.end,
  });
  // The window can lie in the past, when another plan applied, hence `withPast`.
  const { rows: plans = NONE, ...planRead } = useClientPlanRows('nutritionPlans', clientId, {
    withPast: true,
  });
  const overrides = useDayOverrides({ userId: clientId });

  const figures = useMemo(() => {
    const split = splitNutritionPlans(plans);
    const exceptions = nutritionOverridesOf(overrides.overrides);
    // The strict comparison drops the last known day itself, since meals may still be missing from
    // it. With 2026-08-07 as `lastDay` an entry of the 6th counts and one of the 7th does not. All
    // figures below start from this filtered list, so actual values and targets leave out the same
    // days.
    const entries = diary.entries.filter(({ entryDate }) => (entryDate ?? '') < lastDay);
    // The average targets are worked out for the days in these entries and not for the whole
    // window, which keeps them comparable with the means.
    const days = loggedDaysOf(entries);
    const energy = valuesByDay(activeEnergy);
    return {
      macros: macroWindowSummary(entries),
      compared: macrosAgainstTargets(entries, (macro) =>
        makeNutritionTargetResolver(plans, macro, exceptions, energy),
      ),
      mealGroups: mealGroupTotals(entries),
      ...averageNutritionTargets(split, exceptions, days, energy),
    };
  }, [diary.entries, plans, overrides.overrides, lastDay, activeEnergy]);
  // Taken from the window as it was given, without the cut at `lastDay`, so it can exceed the
  // number of logged days even if the client logged every day.
  const windowDays = window ? dayCount(window.start, window.end) : 0;
  return {
    ...figures,
    windowDays,
    ...combineReads(diary, planRead, overrides),
  };
}

/**
 * Combines the client's habits, their calendar and the completions scheduled within the window
 * into rows. The three reads also share one combined read state.
 */
export function useDomainHabits({ clientId, window }: DomainScope) {
  const { today } = useClientDay(clientId);
  const habits = useHabitsForUser(clientId);
  const { calendar, ...life } = useHabitCalendar(clientId);
  const completions = useEntityPageAdvanced(
    'habitCompletions',
    {
      filters: [
        whereEquals('user_id', clientId),
        ...whereDays('scheduled_date', window?.start, window?.end),
      ],
      limit: PAGE_SIZE,
    },
    { enabled: Boolean(clientId && window), allPages: true },
  );
  const rows = useMemo(() => {
    // Stays undefined until the completions have loaded. A loaded but empty list is truthy and
    // still produces rows, so habits that were never completed are shown, while a pending read
    // gives no rows that would look like missed days.
    const doses = completions.data?.items.map(toHabitCompletionVM);
    return window && doses
      ? habitWindowRows(habits.habits, doses, window, { ...calendar, today })
      : [];
  }, [habits.habits, calendar, completions.data, window, today]);
  return { rows, ...combineReads(habits, completions, life) };
}

/**
 * Joins the surveys on the client's contracts with those the client created without a contract,
 * and summarises them with the completions and day overrides for the window.
 */
export function useDomainSurveys({ clientId, window }: DomainScope) {
  const companyId = useCompanyId() ?? '';
  const { timezone, today } = useClientDay(clientId);
  const { calendar } = useCalendarOf(clientId);
  // Shared by the survey and completion reads, which need the client, the company and the window
  // to be known.
  const options = { enabled: Boolean(clientId && companyId && window), allPages: true };
  // The ids found here filter the first survey query, which stays disabled until there is at least
  // one contract. A client without contracts still gets the surveys of the second query.
  const contracts = useClientContracts(clientId);
  // Two narrow queries instead of every survey of the company with all its questions.
  const onContracts = useEntityPageAdvanced(
    'surveys',
    {
      filters: [whereIn('client_contract_id', contracts.data?.map(({ id }) => id) ?? [])],
      withPast: true,
    },
    { ...options, enabled: options.enabled && Boolean(contracts.data?.length) },
  );
  // Asks only for surveys without a contract. The first query asks only for those with one, so the
  // two lists cannot overlap and can be joined without removing duplicates.
  const clientsOwn = useEntityPageAdvanced(
    'surveys',
    {
      filters: [
        whereEquals('created_by', clientId),
        whereEquals('company_id', companyId),
        whereMissing('client_contract_id'),
      ],
      withPast: true,
    },
    options,
  );
  // Not limited to the window, unlike the habit completions above. The window is applied in
  // `surveyWindowSummary`, so a new timeframe needs no other read here.
  const completions = useEntityPageAdvanced(
    'surveyCompletions',
    {
      filters: [whereEquals('user_id', clientId)],
      limit: PAGE_SIZE,
    },
    options,
  );
  const { rows: exceptions, ...overrides } = useDayOverrides({ userId: clientId });

  // The overrides are extended with the unjudged days between the window's two ends, so without a
  // window there is no range to fill and the list stays empty.
  const summary = useMemo(
    () =>
      surveyWindowSummary(
        {
          companyId,
          timezone,
          today,
          surveys: [...(onContracts.data?.items ?? []), ...(clientsOwn.data?.items ?? [])],
          completions: completions.data?.items ?? [],
          overrides: window ? withUnjudgedDays(exceptions, calendar, window.start, window.end) : [],
        },
        window,
      ),
    [
      companyId,
      timezone,
      today,
      window,
      calendar,
      onContracts.data,
      clientsOwn.data,
      completions.data,
      exceptions,
    ],
  );
  // The contracts are among the combined reads because the first survey query depends on them.
  // Without them the summary could look complete while that query has not even started.
  return {
    ...summary,
    ...combineReads(contracts, onContracts, clientsOwn, completions, overrides),
  };
}

/**
 * Reads the client's goals without regard to the window, which only `goalSummary` receives.
 * Another timeframe or a new client day recomputes the summary from the same goals.
 */
export function useDomainGoals({ clientId, window }: DomainScope) {
  const { today } = useClientDay(clientId);
  const goals = useClientGoals(clientId);
  const summary = useMemo(
    () => goalSummary(goals.data ?? [], window, today),
    [goals.data, window, today],
  );
  return { ...summary, ...combineReads(goals) };
}

export type DomainNutritionData = ReturnType<typeof useDomainNutrition>;
