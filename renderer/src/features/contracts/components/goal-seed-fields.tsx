import type { V2AttachContractGoalRequest as GoalSeed } from '@shared/contracts/contract-types';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Input } from '@/components/ui';
import { MetricKeyCombobox } from '@/components/ui/metric-key-combobox';
import { stepFor } from '@/lib/format/units';

export const EMPTY_GOAL_SEED: GoalSeed = { metric_key: '', title: '', target_value: null };

export function GoalSeedFields({
  seed,
  onChange,
}: {
  seed: GoalSeed;
  onChange: (seed: GoalSeed) => void;
}) {
  const { t } = useTranslation();
  const unit = metricUnitFor(seed.metric_key) ?? '';
  return (
    <div className="grid min-w-0 flex-1 grid-cols-[minmax(0,2fr)_minmax(0,2fr)_minmax(0,1fr)] gap-3">
      <MetricKeyCombobox
        label={t('contracts.detail.seed.metric')}
        value={seed.metric_key}
        onChange={(metric_key) => onChange({ ...seed, metric_key })}
      />
      <Input
        label={t('contracts.detail.seed.title')}
        value={seed.title}
        onChange={({ target }) => onChange({ ...seed, title: target.value })}
      />
      <NumberInput
        label={t('contracts.detail.seed.target')}
        unit={unit}
        step={stepFor(unit)}
        value={seed.target_value}
        onChange={(target_value) => onChange({ ...seed, target_value })}
      />
    </div>
  );
}
