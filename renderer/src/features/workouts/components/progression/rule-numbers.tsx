import type { ProgressionNumberKey } from '@shared/training/progression-vocabulary';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { unitScale } from '@/lib/format';
import type { NewRuleDraft } from '../../hooks/use-new-rule';
import { configKeysFor } from '../../lib/progression-rules';

const DECIMAL_KEYS: readonly ProgressionNumberKey[] = [
  'weightIncrementKg',
  'percentStep',
  'deloadPercent',
  'rpeTarget',
  'roundingKg',
  'maxIncreasePerStepKg',
];

/** The number fields that the chosen type of rule or its template has. */
export function RuleNumbers({ rule }: { rule: NewRuleDraft }) {
  const { t } = useTranslation();
  const { start, config, isDial, isRangeReversed, change } = rule;
  const system = useUnitSystem();
  return configKeysFor(start.type, start.config).map((key) => {
    const { label, toShown, toStored } = unitScale(
      key.endsWith('Kg') && !isDial ? 'kg' : '',
      system,
    );
    const initial = config[key];
    return (
      <Input
        // Another start or unit fills the fields anew.
        key={`${start.template?.id}${start.type}${key}${label}`}
        type="number"
        min={0}
        step={DECIMAL_KEYS.includes(key) ? 0.05 : 1}
        label={t(`workouts.progressionRules.config.${key}`)}
        unit={label}
        error={
          key === 'maxReps' && isRangeReversed
            ? t('workouts.progressionRules.rangeReversed')
            : undefined
        }
        defaultValue={initial && toShown(initial)}
        onChange={({ target }) =>
          change({ [key]: target.value ? toStored(target.valueAsNumber) : undefined })
        }
      />
    );
  });
}
