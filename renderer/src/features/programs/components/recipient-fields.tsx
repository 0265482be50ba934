/*
 * Lets somebody pick a client and then one of that client's contracts. Both fields are controlled
 * by the recipient object that the caller passes in: choices go out through its choose function
 * and come back as new ids and targets. A failed read is shown beside the fields with a retry.
 */
import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { ErrorState, Select } from '@/components/ui';
import { Field } from '@/components/ui/field';
import { useContractStates } from '@/hooks/use-client-contracts';
import { contractLabel } from '@/lib/contract-name';
import type { useStudioRecipient } from '../hooks/use-studio-reads';

export function RecipientFields({
  recipient,
}: {
  recipient: ReturnType<typeof useStudioRecipient>;
}) {
  const { t } = useTranslation();
  const { clientId, contractId, targets, read, choose } = recipient;
  // This hook has to stay above the early return, because React needs the same hooks in the same
  // order on each render.
  const states = useContractStates(clientId);
  // Null hides the fields altogether. An empty client id is a different case: the picker then
  // shows its placeholder. A new client is chosen without a contract id, since the old contract
  // belongs to the client before.
  if (contractId === null) return null;
  return (
    <>
      <Field id="studio-client" label={t('programStudio.client')}>
        <ClientPicker
          value={clientId || null}
          placeholder={t('programStudio.client')}
          onChange={(id) => choose({ clientId: id ?? '' })}
        />
      </Field>
      <Select
        label={t('programStudio.contract')}
        placeholder={t('programStudio.chooseContract')}
        disabled={targets.length === 0}
        value={contractId}
        options={targets.map(({ title, ...each }) => ({
          value: each.id,
          // Without a title it has its id for one, which tells nobody anything.
          label: contractLabel(t, { ...each, title: title === each.id ? null : title }, states),
        }))}
        onChange={({ target }) => choose({ clientId, contractId: target.value })}
      />
      {read.error && (
        <ErrorState
          variant="compact"
          className="order-last col-span-full"
          error={read.error}
          onRetry={read.refetch}
        />
      )}
    </>
  );
}
