/*
 * Shows the state of the company's chat account and lets those who may manage it set the switch
 * and the budget. AiChatAccount reads the account, and AccountContent edits a local copy of it,
 * with the budget as text in euros. Saving checks that text, sends it in micro-euros and then
 * refreshes the chat reads. If the account comes back with other values, the form starts afresh
 * from them.
 */
import type { AiChatAccount as Account } from '@shared/ai/chat';
import { MAX_BUDGET_EUR, MICRO_EUR_PER_EUR } from '@shared/ai/chat-vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Checkbox } from '@/components/ui/checkbox';
import { Disclosure } from '@/components/ui/disclosure';
import { Input } from '@/components/ui/input';
import { useAction } from '@/hooks/use-action';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { callAiChat } from '@/lib/ipc/ai';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { accountReasonKey } from '../../lib/chat-texts';

/** The company's switch and budget for the chat. */
export function AiChatAccount({ actorScope }: { actorScope: string }) {
  const { t } = useTranslation();
  const { data: account, isError } = useQuery({
    queryKey: queryKeys.aiChat.account(actorScope),
    queryFn: () => callAiChat((chat) => chat.account()),
    meta: { background: true },
  });
  // Stands before the check for data, so a failed read hides the form even if an earlier account
  // is still held.
  if (isError) {
    return <p className="py-2 text-2xs text-foreground-muted">{t('aiChat.billingUnavailable')}</p>;
  }
  if (!account) return null;
  // The key consists of the stored switch and budget. A change to either remounts the form with
  // the new values, while reading the same values again leaves unfinished input alone.
  return (
    <Disclosure title={t('aiChat.accountTitle')}>
      <p className="text-foreground-muted">{t(accountReasonKey(account.reason))}</p>
      {account.canManage && (
        <AccountContent
          key={`${account.accountEnabled} ${account.budgetMicroEur}`}
          actorScope={actorScope}
          account={account}
        />
      )}
    </Disclosure>
  );
}

function AccountContent({ actorScope, account }: { actorScope: string; account: Account }) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const [enabled, setEnabled] = useState(account.accountEnabled);
  // Kept as text so that it can be compared with the field. At a million micro-euros to the euro,
  // 12500000 becomes "12.5".
  const stored = String(account.budgetMicroEur / MICRO_EUR_PER_EUR);
  const [budget, setBudget] = useState(stored);
  const [failure, setFailure] = useState<'invalid_budget' | 'refused' | null>(null);
  // A refusal is shown as an alert below the fields, whereas an invalid budget is shown at the
  // input itself.
  const { run, isBusy } = useAction(() => setFailure('refused'));
  // An unchanged budget is passed as empty text, so the stored amount is not taken for something
  // typed. The comparison is by text: "12.50" differs from a stored "12.5".
  useTypedTextGuard([budget === stored ? '' : budget], () => setBudget(stored), isBusy);

  async function save(): Promise<void> {
    const euros = Number.parseFloat(budget);
    // An empty field parses to NaN, for which both comparisons are false, so it is refused as
    // well. Zero and the maximum itself are allowed.
    const isValid = euros >= 0 && euros <= MAX_BUDGET_EUR;
    // Also clears the message of an earlier attempt before anything is sent.
    setFailure(isValid ? null : 'invalid_budget');
    if (!isValid) return;
    // The product of a decimal fraction can miss a whole number slightly, so it is rounded to
    // whole micro-euros.
    const budgetMicroEur = Math.round(euros * MICRO_EUR_PER_EUR);
    await callAiChat((chat) => chat.configure({ enabled, budgetMicroEur }));
    // Must wait for configure, or the reads could still return the old account. If configure
    // fails, this step is skipped and the input stays as it was.
    await refreshReads(cache, [queryKeys.aiChat.all(actorScope)]);
  }

  return (
    <form
      noValidate
      className="space-y-3"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew. The form
        // is noValidate, so the range check is left to save, which has its own message.
        event.preventDefault();
        void run(save);
      }}
    >
      <Checkbox
        label={t('aiChat.enableCompany')}
        checked={enabled}
        onChange={({ target }) => setEnabled(target.checked)}
      />
      <Input
        type="number"
        label={t('aiChat.periodBudget')}
        unit="€"
        min={0}
        max={MAX_BUDGET_EUR}
        step={0.01}
        value={budget}
        error={failure === 'invalid_budget' ? t('aiChat.invalidBudget') : undefined}
        onChange={({ target }) => setBudget(target.value)}
      />
      {failure === 'refused' && (
        <p role="alert" className="text-danger-ink">
          {t('aiChat.billingUnavailable')}
        </p>
      )}
      <div className="flex justify-end">
        <Button type="submit" variant="secondary" size="sm" disabled={isBusy}>
          {t('aiChat.saveAccount')}
        </Button>
      </div>
    </form>
  );
}
