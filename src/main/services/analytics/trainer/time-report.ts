/*
 * Turns pieces of time spent into a trainer's report, with totals, shares by area and a breakdown
 * for each client. `timeReport` groups the same pieces by area and by client, and sums them
 * exactly before it rounds. `estimateChatMinutes` stands apart and derives minutes from the times
 * at which messages were sent.
 */
import {
  AREA_LABELS,
  type FeatureArea,
  type Minutes,
  type TimeAllocation,
  type TrainerTimeReport,
} from '@shared/analytics/trainer-reports';
import { groupBy } from '@shared/core/group-by';
import { percentOf, sum } from '@shared/core/numbers';
import { MINUTE_MS } from '@shared/days/civil-day';

export interface TimeSpent {
  readonly area: FeatureArea;
  readonly minutes: number;
  readonly clientId: string | null;
}

const CHAT_GAP_MS = 5 * MINUTE_MS;

/** Messages at most five minutes apart are one sitting, which counts its span and at least 1. */
export function estimateChatMinutes(sentAt: readonly number[]): number {
  const sittings: { readonly first: number; last: number }[] = [];
  for (const at of sentAt.toSorted((a, b) => a - b)) {
    // The gap is measured from the last message and not the first, so a sitting can grow to any
    // length. Messages at 0, 4 and 8 minutes make one sitting of 8 minutes.
    const open = sittings.at(-1);
    if (open && at - open.last <= CHAT_GAP_MS) open.last = at;
    else sittings.push({ first: at, last: at });
  }
  return sum(sittings.map(({ first, last }) => Math.max(1, (last - first) / MINUTE_MS)));
}

const exactMinutes = (spent: readonly TimeSpent[]) => sum(spent.map(({ minutes }) => minutes));

function minutesOf(spent: readonly TimeSpent[]): Minutes {
  // Rounds only the sum. Three pieces of 0.4 minutes make 1.2 and so 1, whereas rounding each
  // would give 0.
  const minutes = Math.round(exactMinutes(spent));
  return { totalMinutes: minutes, totalMinutes30d: minutes };
}

const largestFirst = (a: Minutes, b: Minutes) => b.totalMinutes - a.totalMinutes;

/**
 * The shares come from the exact minutes, so areas that round to the same minutes can still differ
 * in percent. They relate to the pieces passed in, which for a client's breakdown is that client's
 * own time.
 */
const byArea = (spent: readonly TimeSpent[]): TimeAllocation[] =>
  [...groupBy(spent, ({ area }) => area)]
    .map(([area, inArea]) => ({
      area,
      label: AREA_LABELS[area],
      ...minutesOf(inArea),
      percentOfTotal: percentOf(exactMinutes(inArea), exactMinutes(spent)) ?? 0,
    }))
    .sort(largestFirst);

/** Expects what was spent in the last 30 days. */
export function timeReport(
  trainerId: string,
  spent: readonly TimeSpent[],
  isTracked: boolean,
): TrainerTimeReport {
  const areas = byArea(spent);
  // An area in which nothing was spent has no entry and counts as 0.
  const minutesIn = (area: FeatureArea) => areas.find((a) => a.area === area)?.totalMinutes ?? 0;
  // Time without a client is left out here but stays in the total and the areas, so the clients
  // can add up to less than the total. The names are left empty.
  const perClient = [...groupBy(spent, ({ clientId }) => clientId)].flatMap(([clientId, own]) =>
    clientId ? { clientId, clientName: '', ...minutesOf(own), breakdown: byArea(own) } : [],
  );
  const total = minutesOf(spent);
  return {
    trainerId,
    lastUpdated: new Date().toISOString(),
    ...total,
    byArea: areas,
    perClient: perClient.sort(largestFirst),
    sessionDeliveryMinutes: minutesIn('session_delivery'),
    communicationMinutes: minutesIn('communication'),
    trackedMinutes: isTracked ? total.totalMinutes : null,
  };
}
