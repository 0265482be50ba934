import { textOrNull } from '@shared/core/guards';
import { coversDay } from '@shared/days/day-term';
import { storedPlanSpan } from '@shared/supplements/dose-slots';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Select } from '@/components/ui';
import { planLabel } from '@/features/plans/lib/plan-label';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import { enumLabel } from '@/lib/enum-label';
import { whereEquals } from '@/lib/query/filters';
import { supplementReplacementKey } from '../lib/replace-payload';
import type { ReplacePickerProps } from './workout-replace-picker';

interface SupplementReplacePickerProps extends ReplacePickerProps {
  date: string;
  onValidatedSelection: (key: string | null) => void;
}

export function SupplementReplacePicker(props: SupplementReplacePickerProps) {
  const { date, clientContractId, value, onChange, onValidatedSelection, disabled } = props;
  const { t } = useTranslation();
  const contract = useEntityDetail('clientContracts', clientContractId);
  const row = contract.data;
  const clientId = row?.client_id ?? null;
  // By user: a plan assigned on the phone or through a phase names no contract.
  const read = useEntityPageAdvanced(
    'supplementPlans',
    {
      filters: [whereEquals('user_id', clientId)],
      orderBy: 'updated_at',
      orderDir: 'DESC',
      limit: 100,
    },
    { enabled: Boolean(clientId), allPages: true },
  );
  const plans = read.data?.items.filter((plan) => plan.user_id === clientId) ?? [];
  const chosenId = textOrNull(value?.supplement_plan_id);
  const chosen = plans.find((plan) => plan.id === chosenId);
  const { timezone } = useClientDay(clientId);
  const span = chosen && storedPlanSpan(chosen, { today: date, timeZone: timezone });
  const isLoading = contract.isLoading || read.isLoading;
  const error = contract.error ?? read.error;
  const isReady = read.data !== undefined;
  const key = isReady && chosen ? supplementReplacementKey(clientContractId, value) : null;

  useEffect(() => {
    onValidatedSelection(key);
    return () => onValidatedSelection(null);
  }, [key, onValidatedSelection]);

  function hint() {
    if (isLoading) return t('common.loading');
    if (error) return t('workouts.overrides.supplementLoadFailed');
    if (!clientId) return t('workouts.overrides.supplementClientRequired');
    if (chosenId && !chosen) return t('workouts.overrides.supplementUnavailable');
    if (span !== undefined && !coversDay(span, date))
      return t('workouts.overrides.supplementOutOfPeriod');
    return plans.length === 0 ? t('workouts.overrides.supplementNoPlans') : undefined;
  }
  const label = t('workouts.overrides.replaceSupplementPlan');
  return (
    <div className="space-y-2">
      <Select
        label={label}
        hint={hint()}
        placeholder={t('workouts.overrides.replacePlanPlaceholder')}
        options={plans.map((plan) => ({
          value: plan.id,
          label: planLabel(
            {
              name: plan.source_template_name?.trim() || label,
              startDate: plan.start_date,
              createdAt: plan.assigned_at,
            },
            enumLabel(t, 'supplementPlanStatus', plan.status),
          ),
        }))}
        value={chosen?.id ?? ''}
        disabled={disabled || !isReady || plans.length === 0}
        onChange={({ target }) =>
          onChange(target.value ? { supplement_plan_id: target.value } : null)
        }
      />
      {error && (
        <Button
          type="button"
          variant="secondary"
          size="sm"
          disabled={disabled || contract.isFetching || read.isFetching}
          onClick={() => void (contract.error || !clientId ? contract : read).refetch()}
        >
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
}
