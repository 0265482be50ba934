/*
 * Applies a contract template to a client from a small form. The chosen client drives the lookups
 * of consent and existing contracts, from which the form derives a suggested start and a warning
 * about goals that will be locked. Submitting creates the contract through a mutation, then
 * empties the form and opens the new contract in a tab.
 */
import type { V2ContractTemplate } from '@shared/contracts/contract-types';
import { dateOnly, laterDay } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { Button, Input } from '@/components/ui';
import { PresentContract } from '@/features/admin/components/present-contract';
import { useHealthConsent } from '@/features/metrics/hooks/use-health-consent';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { friendlyError } from '@/lib/friendly-error';
import { contractTab } from '@/lib/tabs/tab-requests';
import { trackUsage } from '@/lib/usage/reporting';
import { openTab } from '@/stores/layout-store';
import { useApplyContractTemplate } from '../hooks/use-contracts';
import { templateGoalConsent } from '../lib/template-goal-consent';

/**
 * `template` is the saved one. Applying sends its id and not its content, which is why unsaved
 * edits have to block the button.
 */
interface ApplyTemplatePanelProps {
  template: V2ContractTemplate;
  /** The editor shows changes that the server's template lacks. */
  isBlocked: boolean;
}

export function ApplyTemplatePanel({ template, isBlocked }: ApplyTemplatePanelProps) {
  const { t } = useTranslation();
  const [clientId, setClientId] = useState<string | null>(null);
  const today = useLocalToday();
  // Undefined until the user touches the date, so that the suggested start can still follow the
  // client picked. Once set, it outlasts a change of client.
  const [chosenStart, chooseStart] = useState<string>();
  const apply = useApplyContractTemplate();
  const consent = useHealthConsent(clientId).state;
  const contracts = useClientContracts(clientId).data;
  // Undefined while the contracts are loading or when none is pending. If several are pending, the
  // first in the list counts.
  const prepared = contracts?.find(({ status }) => status === 'pending');
  // The suggestion is the pending contract's start, but no earlier than today. With today at
  // 2026-03-10, a pending start of 2026-04-01 gives 2026-04-01, and one of 2026-03-01 gives
  // 2026-03-10. `??` lets a cleared field stay empty instead of jumping back to the suggestion.
  const startDate = chosenStart ?? laterDay(dateOnly(prepared?.start_date) ?? today, today);
  // `locked` feeds the warning below, which doesn't disable the button: the template can be
  // applied all the same.
  const { locked, unknown } = templateGoalConsent(template.goal_seeds ?? [], consent);

  const submit = (client_user_id: string) =>
    apply.mutate(
      { id: template.id, body: { client_user_id, start_date: startDate } },
      {
        // Runs on success alone. After a failure the client and the date stay as they were, so the
        // user can try again beneath the error message.
        onSuccess({ contract_id }) {
          trackUsage('contract_saved', { kind: 'new', from_template: 'yes' });
          setClientId(null);
          // Back to undefined rather than to a date, so the next client gets a suggestion of their
          // own.
          chooseStart(undefined);
          openTab(contractTab(contract_id, template.name));
        },
      },
    );

  return (
    <section className="flex w-85 flex-col gap-3">
      <h2 className="font-semibold">{t('contracts.templates.applyHeading')}</h2>
      <ClientPicker value={clientId} onChange={setClientId} disabled={apply.isPending} />
      <Input
        type="date"
        label={t('common.start')}
        hint={chosenStart && chosenStart < today ? t('contracts.detail.coversPast') : undefined}
        value={startDate}
        onChange={({ target }) => chooseStart(target.value)}
      />
      <PresentContract clientId={clientId} />
      {clientId && unknown && (
        <p className="text-foreground-muted">{t('contracts.templates.consentUnknown')}</p>
      )}
      {locked.length > 0 && (
        <p role="status" className="text-warning-ink">
          {t('contracts.templates.willBeLocked', {
            goals: locked.map(({ title }) => title).join(', '),
          })}
        </p>
      )}
      {isBlocked && <p className="text-foreground-muted">{t('contracts.templates.saveFirst')}</p>}
      <Button
        className="self-end"
        loading={apply.isPending}
        disabled={isBlocked || !clientId || !isWholeDay(startDate)}
        onClick={() => clientId && submit(clientId)}
      >
        {t('contracts.templates.applyToClient')}
      </Button>
      {apply.error && (
        <p role="alert" className="text-danger-ink">
          {friendlyError(apply.error)}
        </p>
      )}
    </section>
  );
}
