/** The rules of the load tab for clients without a watch. */
import type { BelastungRow, InsightsBelastungPayload } from '@shared/analytics/belastung';
import {
  KENNZAHLEN,
  PILLAR_REASON_NO_BASIS,
  PILLAR_REASON_NO_DATA,
} from '@shared/analytics/kennzahlen';
import type { ErholungDay } from '@shared/insights/recovery';
import type { LoadRecoveryDay } from '@/components/charts';
import { scoresByDay } from './erholung';
import { n0, n1, orDash } from './pack-format';
import type { Translate } from './translate';

const { constants, minData } = KENNZAHLEN.belastung_x_erholung;
export const LOAD_RECOVERY_DAYS = constants.scatterDays;
export const LOAD_RECOVERY_RECENT = constants.recentDays;
export const LOAD_RECOVERY_MIN_DAYS = minData.count;

/** Where the week's load is; null when nothing was logged. */
export function loadPlacement({
  reason,
  insideBand,
  acuteAu,
  bandUpper,
}: InsightsBelastungPayload) {
  // This check comes first because a null insideBand would otherwise turn an empty week into
  // 'noBasis'.
  if (reason === PILLAR_REASON_NO_DATA) return null;
  if (reason === PILLAR_REASON_NO_BASIS || insideBand === null) return 'noBasis';
  if (insideBand) return 'inside';
  // Reached only when the load is outside the band: with an upper limit of 800, a load of 900 is
  // 'above' and one of 300 is 'below'.
  return bandUpper !== null && acuteAu > bandUpper ? 'above' : 'below';
}

/**
 * Kilograms switch to tonnes from 1000 in either direction: 1500 is passed on as 1.5 tonnes, 999
 * stays in kilograms. Other units never switch.
 */
export const formatLoad = (
  value: number | null,
  unit: BelastungRow['unit'],
  t: Translate,
): string =>
  orDash(value, (amount) =>
    unit === 'kg' && Math.abs(amount) >= 1000
      ? t('belastung.tonnes', { value: n1(amount / 1000) })
      : `${n0(amount)} ${t(`belastung.unit.${unit}`)}`,
  );

/** The last days of load, each with its recovery score where there is one. */
export function joinLoadRecovery(
  { days }: Pick<InsightsBelastungPayload, 'days'>,
  erholung?: { readonly series: readonly ErholungDay[] },
): LoadRecoveryDay[] {
  // Without recovery data the map is empty, so the load days still appear, each with a null score.
  const scores = scoresByDay(erholung?.series ?? []);
  // The index counts within the cut window, not within all days. If fewer days exist than count as
  // recent, the threshold is negative and every day is marked recent.
  return days.slice(-LOAD_RECOVERY_DAYS).map(({ day, au }, index, window) => ({
    day,
    au,
    score: scores.get(day) ?? null,
    isRecent: index >= window.length - LOAD_RECOVERY_RECENT,
  }));
}
