/** Cached results carry rule keys and numbers; the words are made when they are shown. */
import { ATTENTION_RULE_KEYS, ATTENTION_RULES } from '@shared/analytics/attention';
import { isOneOf } from '@shared/core/guards';
import type { TFunction } from 'i18next';

const ruleOf = (key: string) => (isOneOf(ATTENTION_RULE_KEYS, key) ? ATTENTION_RULES[key] : null);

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
  const unitKey = ruleOf(ruleKey)?.unit;
  const unit = unitKey ? t(`attention.unit.${unitKey}`) : '';
  return t('attention.measured', { value, threshold, unit });
}
