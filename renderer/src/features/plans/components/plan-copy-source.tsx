/*
 * Lets the user choose a plan to copy in two steps, first the client and then one of that client's
 * plans. The choice is held by the caller as a CopySource, which also loads the plans and passes
 * in the state of that query. Every pick goes out through `onChange` and comes back as `source`.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ChoiceList } from '@/components/library/choice-list';
import { ClientPicker } from '@/components/library/client-picker';
import { ErrorState, Spinner } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useOnlyChoice } from '@/hooks/use-only-choice';
import { planLabel } from '../lib/plan-label';

/**
 * The plan belongs to the client beside it, so a new client resets `planId` to null. Otherwise the
 * pair could name a plan of the previous client.
 */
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
  help: string;
  /**
   * Whatever planLabel can label, plus an id and a description. The label replaces `name` in the
   * items of the list; the plans themselves stay unchanged.
   */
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
  help,
  plans,
  query: { isLoading, error, refetch },
}: PlanCopySourceProps) {
  const { t } = useTranslation();
  const choose = (planId: string) => onChange({ ...source, planId });
  // Receives the same `choose` as the list, so a pick made by the hook travels the same way as a
  // click.
  useOnlyChoice(plans, source.planId, choose);
  // The plan step appears once a client is chosen. An error takes the place of the note about no
  // plans, and the note waits for loading to end, so an empty array isn't reported too early.
  return (
    <>
      <p className="text-foreground-muted">{help}</p>
      <h4 className="-mb-2 font-medium">{t('clients.planList.copyFrom')}</h4>
      <ClientPicker
        autoFocus
        value={source.clientId}
        excludeIds={[currentClientId]}
        placeholder={t('clients.planList.searchForClient')}
        onChange={(clientId) => onChange({ clientId, planId: null })}
      />
      {source.clientId && (
        <div className="flex flex-col gap-1">
          <h4 className="font-medium">{t('clients.planList.planToCopy')}</h4>
          {isLoading && <Spinner size="sm" />}
          {error ? (
            <ErrorState variant="compact" error={error} onRetry={refetch} />
          ) : (
            !isLoading &&
            plans.length === 0 && <EmptyNote>{t('clients.planList.noPlans')}</EmptyNote>
          )}
          <ChoiceList
            label={t('clients.planList.planToCopy')}
            items={plans.map((plan) => ({ ...plan, name: planLabel(plan) }))}
            selectedId={source.planId}
            onSelect={choose}
          />
        </div>
      )}
    </>
  );
}
