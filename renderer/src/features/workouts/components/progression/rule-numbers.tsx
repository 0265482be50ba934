import { roundTo } from '@shared/core/numbers';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { unitScale } from '@/lib/format';
import type { NewRuleDraft } from '../../hooks/use-new-rule';
import { configKeysFor } from '../../lib/progression-rules';

/** Loads, shares and an RPE; repetitions, sets and weeks are counted. */
const TAKES_FRACTIONS = /Kg|percent|rpe/i;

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
        step={TAKES_FRACTIONS.test(key) ? 'any' : 1}
        label={t(`workouts.progressionRules.config.${key}`)}
        unit={label}
        error={
          key === 'maxReps' && isRangeReversed
            ? t('workouts.progressionRules.rangeReversed')
            : undefined
        }
        defaultValue={initial && roundTo(toShown(initial), 2)}
        onChange={({ target }) =>
          change({ [key]: target.value ? toStored(target.valueAsNumber) : undefined })
        }
      />
    );
  });
}
