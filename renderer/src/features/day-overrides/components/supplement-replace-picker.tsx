/*
 * Offers the supplement plans of the contract's client as a replacement for one day. The contract
 * leads to the client, the client to the plans, and the stored id is then looked up among them. A
 * match is reported to the parent as a key, and the hint under the field explains why there is
 * none or why the plan does not suit the day.
 */
import { textOrNull } from '@shared/core/guards';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState, Select } from '@/components/ui';
import { planLabel } from '@/features/plans/lib/plan-label';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientOfContract } from '@/hooks/use-client-of-contract';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { enumLabel } from '@/lib/enum-label';
import { whereEquals } from '@/lib/query/filters';
import { combineReads } from '@/lib/query/read-state';
import { runsOn, supplementReplacementKey } from '../lib/replace-payload';
import type { ReplacePickerProps } from './workout-replace-picker';

interface SupplementReplacePickerProps extends ReplacePickerProps {
  date: string;
  /**
   * Receives the key of a selection that was found among the loaded plans, or null while there is
   * none.
   */
  onValidatedSelection: (key: string | null) => void;
}

export function SupplementReplacePicker(props: SupplementReplacePickerProps) {
  const { date, clientContractId, value, onChange, onValidatedSelection, disabled } = props;
  const { t } = useTranslation();
  const { clientId, ...contract } = useClientOfContract(clientContractId);
  // By user: a plan assigned on the phone or through a phase names no contract.
  const read = useEntityPageAdvanced(
    'supplementPlans',
    { filters: [whereEquals('user_id', clientId)], orderBy: 'updated_at', orderDir: 'DESC' },
    { enabled: Boolean(clientId), allPages: true },
  );
  // Filtered once more, so that a plan of another user is not offered even if the read returns
  // one.
  const plans = read.data?.items.filter((plan) => plan.user_id === clientId) ?? [];
  const chosenId = textOrNull(value?.supplement_plan_id);
  const chosen = plans.find((plan) => plan.id === chosenId);
  const { timezone } = useClientDay(clientId);
  const { isLoading, error, refetch } = combineReads(contract, read);
  // A stored id alone gives no key; its plan must be in the list. A plan that does not run on the
  // day still gets one, as the period affects just the hint.
  const key = chosen ? supplementReplacementKey(clientContractId, value) : null;

  // The cleanup withdraws the old key before a new one is reported, and also on unmount. The
  // callback should keep its identity, or each render would send null and then the key again.
  useEffect(() => {
    onValidatedSelection(key);
    return () => onValidatedSelection(null);
  }, [key, onValidatedSelection]);

  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;

  // The order matters. While loading, neither client nor plans are known, and the later branches
  // would wrongly say that they are missing. A chosen plan that has gone is named before the
  // general hint about an empty list.
  function hint() {
    if (isLoading) return t('common.loading');
    if (!clientId) return t('workouts.overrides.supplementClientRequired');
    if (chosenId && !chosen) return t('workouts.overrides.supplementUnavailable');
    if (chosen && !runsOn('supplement', chosen, date, timezone))
      return t('workouts.overrides.supplementOutOfPeriod');
    return plans.length === 0 ? t('workouts.overrides.supplementNoPlans') : undefined;
  }
  const label = t('workouts.overrides.replaceSupplementPlan');
  return (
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
      disabled={disabled || plans.length === 0}
      onChange={({ target }) =>
        onChange(target.value ? { supplement_plan_id: target.value } : null)
      }
    />
  );
}
