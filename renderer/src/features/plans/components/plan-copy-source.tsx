import type { ReactNode } from 'react';
import { ChoiceList } from '@/components/library/choice-list';
import { ClientPicker } from '@/components/library/client-picker';
import { ErrorState, Spinner } from '@/components/ui';
import { planLabel } from '../lib/plan-label';

export interface CopySource {
  readonly clientId: string | null;
  readonly planId: string | null;
}

export interface CopyFromClientTabProps {
  currentClientId: string;
  source: CopySource;
  onChange: (source: CopySource) => void;
}

interface PlanCopySourceProps extends CopyFromClientTabProps {
  texts: Readonly<Record<'pickClient' | 'selectPlan' | 'noPlans', string>>;
  plans: readonly (Parameters<typeof planLabel>[0] & {
    readonly id: string;
    readonly description: ReactNode;
  })[];
  query: { readonly isLoading: boolean; readonly error: unknown; readonly refetch: () => unknown };
}

/** Picks another client, then the plan of theirs to copy. */
export function PlanCopySource({
  currentClientId,
  source,
  onChange,
  texts,
  plans,
  query: { isLoading, error, refetch },
}: PlanCopySourceProps) {
  return (
    <>
      <ClientPicker
        autoFocus
        value={source.clientId}
        excludeIds={[currentClientId]}
        placeholder={texts.pickClient}
        onChange={(clientId) => onChange({ clientId, planId: null })}
      />
      {source.clientId && (
        <div className="flex flex-col gap-1">
          <h4 className="font-medium">{texts.selectPlan}</h4>
          {isLoading && <Spinner size="sm" />}
          {error ? (
            <ErrorState variant="compact" error={error} onRetry={refetch} />
          ) : (
            !isLoading &&
            plans.length === 0 && <p className="text-foreground-muted">{texts.noPlans}</p>
          )}
          <ChoiceList
            label={texts.selectPlan}
            items={plans.map((plan) => ({ ...plan, name: planLabel(plan) }))}
            selectedId={source.planId}
            onSelect={(planId) => onChange({ ...source, planId })}
          />
        </div>
      )}
    </>
  );
}
