import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { Badge, ErrorState, Spinner } from '@/components/ui';
import { ChoiceList } from '@/features/workouts/components/plans/choice-list';
import { useClientNutritionPlansForCopy } from '../../hooks/use-nutrition-plans';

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
  const { plans, isLoading, error, refetch } = useClientNutritionPlansForCopy(source.clientId);
  return (
    <div className="flex flex-col gap-1">
      <h4 className="font-medium">{t('nutrition.plan.sourceClient')}</h4>
      <ClientPicker
        autoFocus
        value={source.clientId}
        excludeIds={[currentClientId]}
        placeholder={t('nutrition.plan.pickClientToCopy')}
        onChange={(clientId) => onChange({ clientId, planId: null })}
      />
      {source.clientId && <h4 className="mt-3 font-medium">{t('nutrition.plan.selectPlan')}</h4>}
      {isLoading && <Spinner size="sm" />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {source.clientId && !isLoading && !error && plans.length === 0 && (
        <p className="text-foreground-muted">{t('nutrition.plan.noPlansToCopy')}</p>
      )}
      <ChoiceList
        label={t('nutrition.plan.selectPlan')}
        items={plans.map((plan) => ({
          ...plan,
          description: plan.isActive && (
            <Badge variant="success">{t('nutrition.plan.active')}</Badge>
          ),
        }))}
        selectedId={source.planId}
        onSelect={(planId) => onChange({ ...source, planId })}
      />
    </div>
  );
}
