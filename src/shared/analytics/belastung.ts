/** Belastung, the load pillar: a client's training load against the client's own history. */

import { groupBy } from '../core/group-by';
import { finiteOrNull, roundTo, sum } from '../core/numbers';
import { addDays, DAY_MS, eachDay, isoMonday } from '../days/civil-day';
import { instantMs, isUsableTimezone, localDay, type Zone } from '../days/client-day';
import { firstInstantOfDay } from '../days/zoned-clock';
import { type AcwrPoint, acwrSeries, belastungBand } from './acwr';
import {
  KENNZAHLEN,
  PILLAR_REASON_NO_BASIS,
  PILLAR_REASON_NO_DATA,
  PILLAR_REASON_OK,
} from './kennzahlen';
import {
  buildUnifiedLoad,
  type LoadEntry,
  type LoadRecording,
  type LoadSession,
} from './load-entries';

const LOAD = KENNZAHLEN.belastung.constants;
const STRIP_DAYS = LOAD.statusStripWeeks * 7;

/** Far enough back that the oldest day of the strip has a chronic window of its own. */
export const BELASTUNG_LOAD_DAYS = STRIP_DAYS + LOAD.chronicDays;

export interface WeeklyLoad {
  /** The day key of the Monday. */
  readonly weekStart: string;
  readonly strengthAu: number;
  readonly cardioAu: number;
  readonly totalAu: number;
}

export interface BelastungRow {
  readonly key: 'kraft_au' | 'cardio_au' | 'wochenlast' | 'tonnage';
  readonly value: number;
  /** The chronic weekly load; for the tonnage, that of the week before. */
  readonly reference: number | null;
  readonly unit: 'au' | 'kg';
  /** The share of its track that the row's bar fills. */
  readonly fraction: number | null;
}

/** All but the acute load are null without a chronic basis. */
export interface LoadInBand {
  readonly acuteAu: number;
  readonly chronicWeeklyAu: number | null;
  readonly bandLower: number | null;
  readonly bandUpper: number | null;
}

export interface InsightsBelastungPayload extends LoadInBand {
  readonly reason:
    | typeof PILLAR_REASON_OK
    | typeof PILLAR_REASON_NO_BASIS
    | typeof PILLAR_REASON_NO_DATA;
  readonly entryCount: number;
  readonly insideBand: boolean | null;
  readonly rows: readonly BelastungRow[];
  readonly acute: readonly (LoadInBand & { readonly day: string })[];
  readonly weeks: readonly WeeklyLoad[];
  /** Each day is placed against the band that it held itself, so history is never repainted. */
  readonly days: readonly {
    readonly day: string;
    readonly au: number;
    readonly insideBand: boolean | null;
  }[];
}

const NO_LOAD: InsightsBelastungPayload = {
  reason: PILLAR_REASON_NO_DATA,
  entryCount: 0,
  acuteAu: 0,
  chronicWeeklyAu: null,
  bandLower: null,
  bandUpper: null,
  insideBand: null,
  rows: [],
  acute: [],
  weeks: [],
  days: [],
};

const totalAu = (entries: readonly LoadEntry[] = []): number =>
  roundTo(sum(entries.map(({ au }) => au)));

/** The totals of the calendar weeks up to the current one, oldest first. */
export function weeklyLoads(
  entries: readonly LoadEntry[],
  weeks: number = LOAD.weeklyBarWeeks,
  now = Date.now(),
  timeZone?: Zone,
): WeeklyLoad[] {
  const mondayOf = (at: number) => isoMonday(localDay(at, timeZone) ?? '');
  const byWeek = groupBy(entries, ({ startedAt }) => mondayOf(startedAt));
  return Array.from({ length: weeks }, (_, index) => {
    const weekStart = addDays(mondayOf(now), 7 * (index + 1 - weeks));
    const byKind = groupBy(byWeek.get(weekStart) ?? [], ({ kind }) => kind);
    const [strengthAu, cardioAu] = [totalAu(byKind.get('strength')), totalAu(byKind.get('cardio'))];
    return { weekStart, strengthAu, cardioAu, totalAu: strengthAu + cardioAu };
  });
}

/** The last millisecond of a day in a zone, or on this machine without a usable one. */
function endOfDay(day: string, zone: Zone): number {
  const next = addDays(day, 1);
  const midnight = isUsableTimezone(zone)
    ? firstInstantOfDay(next, zone)
    : new Date(`${next}T00:00:00`);
  return midnight.getTime() - 1;
}

function inBand({ acuteAu, chronicWeeklyAu }: AcwrPoint): LoadInBand {
  const band = belastungBand(chronicWeeklyAu);
  return {
    acuteAu: roundTo(acuteAu),
    chronicWeeklyAu: band && roundTo(chronicWeeklyAu),
    bandLower: band && roundTo(band.lower),
    bandUpper: band && roundTo(band.upper),
  };
}

function tonnageRow(sessions: readonly LoadSession[], now: number): BelastungRow {
  const liftedInWeekBefore = (end: number) =>
    sum(
      sessions.map((session) => {
        const at = instantMs(session.started_at) ?? Number.NaN;
        const counts =
          !session.deleted_at && session.completed_at && at > end - 7 * DAY_MS && at <= end;
        return counts ? (finiteOrNull(session.total_volume_kg) ?? 0) : 0;
      }),
    );
  const [value, before] = [liftedInWeekBefore(now), liftedInWeekBefore(now - 7 * DAY_MS)];
  return {
    key: 'tonnage',
    value: roundTo(value),
    reference: before > 0 ? roundTo(before) : null,
    unit: 'kg',
    fraction: before > 0 ? value / Math.max(value, before) : null,
  };
}

/** The three bars share one scale, which ends at the band's upper edge or at a load beyond it. */
function loadRows(point: AcwrPoint): BelastungRow[] {
  const band = belastungBand(point.chronicWeeklyAu);
  const row = (key: BelastungRow['key'], value: number): BelastungRow => ({
    key,
    value: roundTo(value),
    reference: band && roundTo(point.chronicWeeklyAu),
    unit: 'au',
    fraction: band && value / Math.max(band.upper, point.acuteAu),
  });
  return [
    row('kraft_au', point.strengthAcuteAu),
    row('cardio_au', point.cardioAcuteAu),
    row('wochenlast', point.acuteAu),
  ];
}

export function buildBelastung({
  sessions,
  recordings,
  timeZone,
  now = Date.now(),
}: {
  readonly sessions: readonly LoadSession[];
  readonly recordings: readonly LoadRecording[];
  readonly timeZone?: Zone;
  readonly now?: number;
}): InsightsBelastungPayload {
  const { entries } = buildUnifiedLoad(sessions, recordings);
  if (!entries.length) return NO_LOAD;

  const today = localDay(now, timeZone) ?? '';
  const days = eachDay(addDays(today, 1 - STRIP_DAYS), today);
  const references = days.map((day) => (day === today ? now : endOfDay(day, timeZone)));
  const strip = acwrSeries(entries, references).map((point, index) => ({
    point,
    day: days[index] ?? today,
  }));
  const current = strip.at(-1)?.point;
  if (!current) return NO_LOAD;

  const byDay = groupBy(entries, ({ startedAt }) => localDay(startedAt, timeZone));
  return {
    reason: current.ratio === null ? PILLAR_REASON_NO_BASIS : PILLAR_REASON_OK,
    entryCount: entries.length,
    ...inBand(current),
    insideBand: current.insideBand,
    rows: [...loadRows(current), tonnageRow(sessions, now)],
    acute: strip.map(({ day, point }) => ({ day, ...inBand(point) })),
    weeks: weeklyLoads(entries, LOAD.weeklyBarWeeks, now, timeZone),
    days: strip.map(({ day, point }) => ({
      day,
      au: totalAu(byDay.get(day)),
      insideBand: point.insideBand,
    })),
  };
}
