/** The acute-to-chronic workload ratio: the last week's load against the client's usual week. */

import { clamp } from '../core/numbers';
import { DAY_MS } from '../days/civil-day';
import { KENNZAHLEN } from './kennzahlen';
import type { LoadEntry } from './load-entries';

const LOAD = KENNZAHLEN.belastung.constants;

export interface AcwrPoint {
  /** Null while the chronic load is too small to compare with. */
  readonly ratio: number | null;
  readonly acuteAu: number;
  readonly strengthAcuteAu: number;
  readonly cardioAcuteAu: number;
  readonly chronicWeeklyAu: number;
  readonly insideBand: boolean | null;
}

export interface AcwrResult extends Pick<AcwrPoint, 'ratio' | 'acuteAu' | 'chronicWeeklyAu'> {
  readonly insufficientData: boolean;
}

/** The client's usual range of a week's load; null without a chronic basis. */
export const belastungBand = (chronicWeeklyAu: number) =>
  chronicWeeklyAu < LOAD.minChronicWeeklyAu
    ? null
    : {
        lower: chronicWeeklyAu * LOAD.band_lower_factor,
        upper: chronicWeeklyAu * LOAD.band_upper_factor,
      };

export function belastungInsideBand(acuteAu: number, chronicWeeklyAu: number): boolean | null {
  const band = belastungBand(chronicWeeklyAu);
  return band && acuteAu >= band.lower && acuteAu <= band.upper;
}

/** Returns a function that sums the load of the entries which pass a test that only ever widens. */
function runningLoad(sorted: readonly LoadEntry[]) {
  const total = { strength: 0, cardio: 0 };
  let index = 0;
  return (isIncluded: (startedAt: number) => boolean) => {
    for (let entry = sorted[index]; entry && isIncluded(entry.startedAt); entry = sorted[++index]) {
      total[entry.kind] += entry.au;
    }
    return { ...total };
  };
}

/** One pass over the entries for all reference instants, which must not decrease. */
export function acwrSeries(
  entries: readonly LoadEntry[],
  references: readonly number[],
  minChronicWeeklyAu: number = LOAD.minChronicWeeklyAu,
): AcwrPoint[] {
  const sorted = entries.toSorted((a, b) => a.startedAt - b.startedAt);
  const [upToNow, upToAcute, upToChronic] = [
    runningLoad(sorted),
    runningLoad(sorted),
    runningLoad(sorted),
  ];

  return references.map((now) => {
    const all = upToNow((at) => at <= now);
    const beforeAcute = upToAcute((at) => at < now - LOAD.acuteDays * DAY_MS);
    const beforeChronic = upToChronic((at) => at < now - LOAD.chronicDays * DAY_MS);
    const strengthAcuteAu = all.strength - beforeAcute.strength;
    const cardioAcuteAu = all.cardio - beforeAcute.cardio;
    const acuteAu = strengthAcuteAu + cardioAcuteAu;
    const chronicAu = all.strength - beforeChronic.strength + (all.cardio - beforeChronic.cardio);
    // Spreading ten days of history over four weeks would make every newcomer look like a spike.
    const historyWeeks = (now - (sorted[0]?.startedAt ?? now)) / (7 * DAY_MS);
    const chronicWeeklyAu =
      chronicAu / clamp(historyWeeks, LOAD.historyWeeksMin, LOAD.historyWeeksMax);
    const hasBasis = chronicWeeklyAu >= minChronicWeeklyAu && chronicWeeklyAu > 0;
    return {
      ratio: hasBasis ? acuteAu / chronicWeeklyAu : null,
      acuteAu,
      strengthAcuteAu,
      cardioAcuteAu,
      chronicWeeklyAu,
      insideBand: belastungInsideBand(acuteAu, chronicWeeklyAu),
    };
  });
}

export function acwr(
  entries: readonly LoadEntry[],
  options: { readonly now?: number; readonly minChronicWeeklyAu?: number } = {},
): AcwrResult {
  const [point] = acwrSeries(entries, [options.now ?? Date.now()], options.minChronicWeeklyAu);
  const { ratio = null, acuteAu = 0, chronicWeeklyAu = 0 } = point ?? {};
  return { ratio, acuteAu, chronicWeeklyAu, insufficientData: ratio === null };
}
