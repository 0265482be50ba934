import type {
  ChurnFactorCode,
  ChurnPrediction,
  CompanyChurnPredictionsResponse,
} from '@shared/analytics/churn-predictions';
import { groupBy } from '@shared/core/group-by';
import { isOneOf } from '@shared/core/guards';
import {
  CHURN_FACTOR_KEYS,
  CHURN_FACTORS,
  CHURN_LEVEL_INSUFFICIENT_DATA,
} from '@shared/sdk/generated/churn';
import type { TFunction } from 'i18next';
import { rankBy } from '@/features/dashboards/lib/figures';
import { enumLabel } from '@/lib/enum-label';

export interface ChurnPredictionRow extends ChurnPrediction {
  readonly clientName: string;
}

export const isChurnInsufficientData = (level: string): boolean =>
  level === CHURN_LEVEL_INSUFFICIENT_DATA;

export const hasScore = ({ riskLevel }: ChurnPrediction): boolean =>
  !isChurnInsufficientData(riskLevel);

/** The highest risk first, clients without a score last. */
export const toChurnRows = (
  { predictions }: CompanyChurnPredictionsResponse,
  nameOf: (id: string) => string,
): ChurnPredictionRow[] =>
  rankBy(
    predictions.map((row) => ({
      ...row,
      clientName: row.clientName?.trim() || nameOf(row.clientId),
    })),
    (row) => (hasScore(row) ? row.probability : Number.MIN_SAFE_INTEGER),
  );

export const churnLevelLabel = (level: string, t: TFunction): string =>
  enumLabel(t, 'churnLevel', level);

/** A newer server's factor shows its code: points that counted are never hidden. */
export const factorName = (code: string, t: TFunction): string =>
  isOneOf(CHURN_FACTOR_KEYS, code) ? t(CHURN_FACTORS[code].textKey) : code;

export const unitName = (unit: string, t: TFunction): string =>
  unit === 'boolean' ? '' : t(`analytics.churn.units.${unit}`, { defaultValue: unit });

export function firedFactorText(fired: ChurnFactorCode, t: TFunction, language: string): string {
  const write = (value: number) => value.toLocaleString(language, { maximumFractionDigits: 2 });
  const flag = { name: factorName(fired.code, t), points: write(fired.points) };
  if (fired.unit === 'boolean') return t('analytics.churn.code.flag', flag);
  const measured = { ...flag, value: write(fired.value), unit: unitName(fired.unit, t) };
  return typeof fired.threshold === 'number'
    ? t('analytics.churn.code.withThreshold', { ...measured, threshold: write(fired.threshold) })
    : t('analytics.churn.code.noThreshold', measured);
}

/** The ten commonest factors. Counted by identity, since sentences differ by the numbers in them. */
export function factorBreakdown(rows: readonly ChurnPrediction[], t: TFunction) {
  const identities = rows
    .filter(hasScore)
    .flatMap(({ riskFactorCodes, riskFactors }) =>
      riskFactorCodes.length > 0
        ? riskFactorCodes.map(({ code }) => `code:${code}`)
        : riskFactors.map(({ type, description }) => `text:${type || description}`),
    )
    .sort();
  return rankBy(
    groupBy(identities, (identity) => identity),
    ([, { length }]) => length,
  )
    .slice(0, 10)
    .map(([identity, { length }]) => {
      const name = identity.slice(identity.indexOf(':') + 1);
      return { label: identity.startsWith('code:') ? factorName(name, t) : name, value: length };
    });
}
