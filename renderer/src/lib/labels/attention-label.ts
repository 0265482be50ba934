/** Cached results carry rule keys and numbers; the words are made when they are shown. */
import { ATTENTION_RULE_KEYS, ATTENTION_RULES } from '@shared/analytics/attention';
import type { RiskIndicator } from '@shared/analytics/client-analytics';
import { isOneOf } from '@shared/core/guards';
import type { TFunction } from 'i18next';
import { formatDate, formatUpTo } from '../format';

const ruleOf = (key: string) => (isOneOf(ATTENTION_RULE_KEYS, key) ? ATTENTION_RULES[key] : null);

function amountOf(t: TFunction, ruleKey: string, count: number): string {
  const unit = ruleOf(ruleKey)?.unit;
  const amount = formatUpTo(count, 1);
  return unit ? `${amount} ${t(`attention.unit.${unit}`, { count })}` : amount;
}

export function attentionFactorTitle(t: TFunction, ruleKey: string, fallback?: string): string {
  const rule = ruleOf(ruleKey);
  return rule ? t(rule.textKey, { defaultValue: rule.nameEn }) : (fallback ?? ruleKey);
}

/** What was measured and which threshold it passed. It recommends nothing. */
export function attentionFactorMeasurement(
  t: TFunction,
  ruleKey: string,
  value: number,
  threshold: number,
): string {
  if (ruleKey === 'contract_days_left' && value < 0)
    return t('attention.contractOver', { count: -value });
  return t('attention.measured', {
    value: amountOf(t, ruleKey, value),
    threshold: amountOf(t, ruleKey, threshold),
  });
}

/** A risk's indicators arrive in English: its value, its threshold, and what they were taken from. */
export function attentionFactorIndicators(
  t: TFunction,
  {
    type,
    value,
    threshold,
    indicators,
  }: Pick<RiskIndicator, 'type' | 'value' | 'threshold' | 'indicators'>,
): string[] {
  const [, , detail] = indicators;
  const lines = [t('attention.indicator.threshold', { threshold: amountOf(t, type, threshold) })];
  // Of a contract that is over, the measurement says since when: not that it lasts -5 days.
  if (type !== 'contract_days_left' || value >= 0)
    lines.unshift(t('attention.indicator.value', { value: amountOf(t, type, value) }));
  if (detail && type === 'training_miss') lines.push(t('attention.indicator.sessions', { detail }));
  if (detail && type === 'contract_days_left')
    lines.push(t('attention.indicator.ends', { date: formatDate(detail) }));
  return lines;
}
