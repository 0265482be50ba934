/*
 * Builds the cards that set a period against the one before it. buildComparisonRail loads a single
 * PeriodContext covering both periods, and the adherence, training and nutrition cards take their
 * figures from it, so they rest on the same rows. The metric cards get the client and the window
 * instead and read their own entries. Sums include the running day, while rates and calorie means
 * leave it out.
 */
import type {
  AdherenceComparisonCard,
  AdherenceFigures,
  ComparisonRailArgs,
  ComparisonRailResult,
  NutritionComparisonCard,
  TrainingComparisonCard,
} from '@shared/activity/comparison-rail';
import type { WindowAdherence } from '@shared/activity/status-rail';
import { adherenceDayCounts } from '@shared/analytics/adherence-window';
import {
  absoluteComparison,
  percentageComparison,
  sumComparison,
} from '@shared/analytics/comparison';
import { eachDay } from '@shared/days/civil-day';
import type { ClientFrame } from '../client-frame';
import type { SessionRecords } from '../session-records';
import { buildMetricCards } from './metric-cards';
import { kcalSummary, loadContext, type PeriodContext, trainingTotals } from './period-context';
import { workoutWindowReadout } from './workout-readout';

/**
 * Also the order of the cards in the result, which readers may pick by index: the diary is at 1.
 */
const DOMAINS = ['training', 'nutrition', 'supplement'] as const;

const figuresOf = ({
  training,
  nutrition,
  supplement,
}: WindowAdherence): Record<keyof WindowAdherence, AdherenceFigures> => ({
  training: { pct: training.pct, numerator: training.completed, denominator: training.planned },
  nutrition: {
    // Without a graded day there is no rate, though the diary's calculator says 0.
    pct: nutrition.windowDays > 0 ? nutrition.pct : null,
    numerator: nutrition.daysLogged,
    denominator: nutrition.windowDays,
  },
  supplement: {
    pct: supplement.pct,
    numerator: supplement.taken,
    denominator: supplement.scheduled,
  },
});

function buildAdherenceCards({
  bundle,
  window,
  previous,
}: PeriodContext): AdherenceComparisonCard[] {
  // Passing today keeps the running day out of the rate. The previous range is graded without it,
  // and so in full.
  const graded = bundle.adherenceForRange(window, window.today);
  const before = previous && figuresOf(bundle.adherenceForRange(previous));
  const days = eachDay(window.start, window.end);
  // days, isGraded and rates share one order, so an index means the same day in all three.
  const isGraded = days.map((day) => adherenceDayCounts(day, window.today));
  const rates = bundle.ratesByDay(days);
  return DOMAINS.map((domain) => {
    const current = figuresOf(graded)[domain];
    // activeInWindow looks at the rates before they are blanked for the series. A workout due only
    // today thus leaves the series without a value but still marks the domain as active.
    return {
      domain,
      current,
      previous: before?.[domain] ?? null,
      comparison: percentageComparison(current.pct, before?.[domain].pct),
      series: rates.map((rate, index) => (isGraded[index] ? rate[domain] : null)),
      activeInWindow: rates.some((rate) => rate[domain] !== null),
    };
  });
}

function buildTrainingCard(context: PeriodContext): Omit<TrainingComparisonCard, 'readout'> {
  const { window, previous } = context;
  // An empty window gets no totals at all, so its sums are null and can't be mistaken for a period
  // in which nothing was done.
  const current = window.length > 0 ? trainingTotals(context, window) : null;
  const before = previous && trainingTotals(context, previous);
  // Both lengths go along because a sum, unlike a rate, grows with the number of days, and the two
  // periods may differ in length.
  const compare = (total: 'sessions' | 'volumeKg' | 'prCount', unit?: string) =>
    sumComparison(current?.[total], before?.[total], window.length, window.prevLength, unit);
  // The series totals each day as a range of one day, under the same rule for completed sessions,
  // so its values add up to the current sum.
  return {
    sessions: compare('sessions'),
    volumeKg: compare('volumeKg', 'kg'),
    prCount: compare('prCount'),
    series: eachDay(window.start, window.end).map(
      (day) => trainingTotals(context, { start: day, end: day }).sessions,
    ),
  };
}

function buildNutritionCard(context: PeriodContext): NutritionComparisonCard {
  const { window, bundle } = context;
  const current = kcalSummary(context, window);
  const previous = context.previous && kcalSummary(context, context.previous);
  // The series reads the diary directly and so includes what was eaten today, which kcalSummary
  // keeps out of the means. A day without an entry is null there, not 0.
  return {
    current,
    previous,
    targetBasis: current.targetBasis,
    avgActual: absoluteComparison(current.avgCompared, previous?.avgCompared, 'kcal'),
    avgVsTargetPct: percentageComparison(current.avgVsTargetPct, previous?.avgVsTargetPct),
    hitDays: sumComparison(current.hitDays, previous?.hitDays, window.length, window.prevLength),
    hitRatePct: percentageComparison(current.hitRatePct, previous?.hitRatePct),
    series: eachDay(window.start, window.end).map((day) => bundle.kcalByDay.get(day) ?? null),
    activeEnergy: context.activeEnergy,
  };
}

export function buildComparisonRail(
  client: ClientFrame,
  args: Omit<ComparisonRailArgs, 'clientUserId'>,
  records: SessionRecords,
): ComparisonRailResult {
  // With the span 'current' the bundle would lack the previous period's rows, and the comparisons
  // would be made against days that look empty.
  const context = loadContext(client, args, records, 'with previous');
  const { window, phases, bundle } = context;
  // The readout gets sessions of all statuses, as it also counts the abandoned ones and those in
  // progress.
  const readout =
    window.length > 0
      ? workoutWindowReadout(client, args.clientContractId, bundle.sessionsIn(window))
      : null;
  return {
    today: client.today,
    window,
    phases,
    adherence: buildAdherenceCards(context),
    training: { ...buildTrainingCard(context), readout },
    nutrition: buildNutritionCard(context),
    metrics: buildMetricCards(client, window),
  };
}
