import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { Badge, ErrorState, Spinner } from '@/components/ui';
import { ChoiceList } from '@/features/workouts/components/plans/choice-list';
import { enumLabel } from '@/lib/enum-label';
import { useClientSupplementPlans } from '../hooks/use-supplement-plans';
import { planStatusVariant } from '../lib/supplement-records';

export interface CopySource {
  readonly clientId: string | null;
  readonly planId: string | null;
}

interface CopyFromClientTabProps {
  currentClientId: string;
  source: CopySource;
  onChange: (source: CopySource) => void;
}

export function CopyFromClientTab({ currentClientId, source, onChange }: CopyFromClientTabProps) {
  const { t } = useTranslation();
  const { plans, isLoading, error, refetch } = useClientSupplementPlans(source.clientId);
  return (
    <div className="flex flex-col gap-2">
      <h4 className="font-medium">{t('supplements.plan.sourceClient')}</h4>
      <ClientPicker
        value={source.clientId}
        excludeIds={[currentClientId]}
        placeholder={t('supplements.plan.pickClientToCopy')}
        onChange={(clientId) => onChange({ clientId, planId: null })}
      />
      {source.clientId && (
        <>
          <h4 className="mt-2 font-medium">{t('supplements.plan.selectPlan')}</h4>
          {isLoading && <Spinner size="sm" />}
          {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
          {!isLoading && !error && plans.length === 0 && (
            <p className="text-foreground-muted">{t('supplements.plan.noPlansToCopy')}</p>
          )}
          <ChoiceList
            label={t('supplements.plan.selectPlan')}
            items={plans.map(({ id, name, status }) => ({
              id,
              name,
              description: (
                <Badge variant={planStatusVariant(status)}>
                  {enumLabel(t, 'supplementPlanStatus', status, status)}
                </Badge>
              ),
            }))}
            selectedId={source.planId}
            onSelect={(planId) => onChange({ ...source, planId })}
          />
        </>
      )}
    </div>
  );
}
