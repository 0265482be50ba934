/*
 * Turns a churn report into texts and rows for display: client names, level labels, sentences for
 * fired factors and the bars of the factor breakdown. The functions keep no state and get the
 * translator or name resolver from the caller.
 */
import type { ChurnFactorCode, ChurnPrediction } from '@shared/analytics/churn-predictions';
import type { ChurnReport } from '@shared/analytics/churn-report';
import { isOneOf } from '@shared/core/guards';
import { CHURN_FACTOR_KEYS, CHURN_FACTORS } from '@shared/sdk/schema/churn';
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { formatUpTo } from '@/lib/format';

export interface ChurnPredictionRow extends ChurnPrediction {
  readonly clientName: string;
}

/**
 * A name that is missing or only spaces falls back to the resolver, which is why this is `||` and
 * not `??`.
 */
export const toChurnRows = (
  { predictions }: ChurnReport,
  nameOf: (id: string) => string,
): ChurnPredictionRow[] =>
  predictions.map((row) => ({
    ...row,
    clientName: row.clientName?.trim() || nameOf(row.clientId),
  }));

export const churnLevelLabel = (level: string, t: TFunction): string =>
  enumLabel(t, 'churnLevel', level);

/** A newer server's factor shows its code: points that counted are never hidden. */
const factorName = (code: string, t: TFunction): string =>
  isOneOf(CHURN_FACTOR_KEYS, code) ? t(CHURN_FACTORS[code].textKey) : code;

/**
 * A unit without a translation shows as it came.
 */
export const unitName = (unit: string, count: number, t: TFunction): string =>
  unit === 'boolean' ? '' : t(`analytics.churn.units.${unit}`, { count, defaultValue: unit });

/**
 * Numbers are written with at most two decimals in the given language. A boolean factor has no
 * measured value, so it returns early with its name and points.
 */
export function firedFactorText(fired: ChurnFactorCode, t: TFunction, language: string): string {
  const write = (value: number) => formatUpTo(value, 2, language);
  const flag = { name: factorName(fired.code, t), points: write(fired.points) };
  if (fired.unit === 'boolean') return t('analytics.churn.code.flag', flag);
  const measured = {
    ...flag,
    value: write(fired.value),
    unit: unitName(fired.unit, fired.value, t),
  };
  // The type check lets a threshold of 0 count as one.
  return typeof fired.threshold === 'number'
    ? t('analytics.churn.code.withThreshold', { ...measured, threshold: write(fired.threshold) })
    : t('analytics.churn.code.noThreshold', measured);
}

/** Translated only after counting, so that a change of language never regroups the bars. */
export const factorBreakdown = ({ factors }: ChurnReport, t: TFunction) =>
  factors.map(([identity, value]) => {
    // Cuts at the first colon only, so later ones stay in the name. Without a colon `indexOf`
    // gives -1 and the whole identity is kept.
    const name = identity.slice(identity.indexOf(':') + 1);
    return { label: identity.startsWith('code:') ? factorName(name, t) : name, value };
  });
