/*
 * Lets the user choose a metric, a title and a target figure for a goal. The seed belongs to the
 * caller: nothing is stored here, and each change hands back a whole new seed. The error text
 * moves along the fields as they are filled in: it stands at the metric first, then at the title,
 * and last at the target.
 */
import type { V2AttachContractGoalRequest as GoalSeed } from '@shared/contracts/contract-types';
import { useTranslation } from 'react-i18next';
import { MetricValueInput } from '@/components/metric-value-input';
import { Input } from '@/components/ui';
import { MetricKeyCombobox } from '@/components/ui/metric-key-combobox';

/**
 * A target of null means not given yet, while 0 is a figure like any other and passes
 * `isWholeSeed`.
 */
export const EMPTY_GOAL_SEED: GoalSeed = { metric_key: '', title: '', target_value: null };

/** Without a target, the client would be shown as on the way to nothing. */
export const isWholeSeed = ({ metric_key, title, target_value }: GoalSeed): boolean =>
  Boolean(metric_key && title.trim()) && typeof target_value === 'number';

/**
 * Choosing a metric also drops the target, since the figure was meant for the metric before.
 */
export function GoalSeedFields({
  seed,
  error,
  onChange,
}: {
  seed: GoalSeed;
  /** Shown at the first field that is missing. */
  error?: string | undefined;
  onChange: (seed: GoalSeed) => void;
}) {
  const { t } = useTranslation();
  return (
    <div className="grid min-w-0 flex-1 grid-cols-[minmax(0,2fr)_minmax(0,2fr)_minmax(0,1fr)] gap-3">
      <MetricKeyCombobox
        label={t('common.metric')}
        value={seed.metric_key}
        error={seed.metric_key ? undefined : error}
        onChange={(metric_key) => onChange({ ...seed, metric_key, target_value: null })}
      />
      <Input
        label={t('contracts.detail.seed.title')}
        value={seed.title}
        error={seed.metric_key && !seed.title.trim() ? error : undefined}
        onChange={({ target }) => onChange({ ...seed, title: target.value })}
      />
      <MetricValueInput
        label={t('contracts.detail.seed.target')}
        metricKey={seed.metric_key}
        value={seed.target_value}
        error={seed.metric_key && seed.title.trim() && !isWholeSeed(seed) ? error : undefined}
        onChange={(target_value) => onChange({ ...seed, target_value })}
      />
    </div>
  );
}
