import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { ErrorState, Spinner } from '@/components/ui';
import { useClientContracts } from '@/features/clients/hooks/use-client-contracts';
import { useClientWorkoutPlans } from '../../hooks/use-workout-plans';
import { ChoiceList } from './choice-list';

interface CopySource {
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
  const contracts = useClientContracts(source.clientId);
  const contract = contracts.data?.find(({ status }) => status === 'active') ?? contracts.data?.[0];
  const list = useClientWorkoutPlans(contract?.id);
  const isLoading = contracts.isLoading || list.isLoading;
  const failed = [contracts, list].find(({ error }) => error);
  return (
    <>
      <p className="text-foreground-muted">{t('workouts.plans.copyHelp')}</p>
      <ClientPicker
        autoFocus
        value={source.clientId}
        excludeIds={[currentClientId]}
        placeholder={t('workouts.plans.searchForClient')}
        onChange={(clientId) => onChange({ clientId, planId: null })}
      />
      {source.clientId && (
        <div className="flex flex-col gap-1">
          <h4 className="font-medium">{t('workouts.plans.selectPlanToCopy')}</h4>
          {isLoading && <Spinner size="sm" />}
          {failed && <ErrorState variant="compact" error={failed.error} onRetry={failed.refetch} />}
          {!isLoading && !failed && list.plans.length === 0 && (
            <p className="text-foreground-muted">{t('workouts.plans.clientNoPlans')}</p>
          )}
          <ChoiceList
            label={t('workouts.plans.selectPlanToCopy')}
            items={list.plans}
            selectedId={source.planId}
            onSelect={(planId) => onChange({ ...source, planId })}
          />
        </div>
      )}
    </>
  );
}
