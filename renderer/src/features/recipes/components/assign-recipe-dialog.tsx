/*
 * Lets the user pick a client and hands the recipe to the contract found for that client. Picking
 * sets the client id, the contract lookup follows from it, and confirming sends the payload that
 * the caller builds. The confirm button stays disabled until there is a contract.
 */
import type { AssignRecipeInput } from '@shared/nutrition/recipes';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { ClientPicker } from '@/components/library/client-picker';
import { Dialog, ErrorState } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useClientContractId } from '@/hooks/use-client-contract-id';
import { showSuccessToast } from '@/lib/feedback';
import { useRecipeMutations } from '../hooks/use-recipes';

interface AssignRecipeDialogProps {
  recipeName: string;
  disabled: boolean;
  /**
   * Asked at the moment of submitting, whereas disabled is as old as the last render.
   */
  canSubmit: () => boolean;
  /**
   * Receives the id that the copy is to have, which is made anew for each submit.
   */
  buildPayload: (id: string) => AssignRecipeInput;
  onClose: () => void;
}

/** Copies a recipe into one client's own cookbook. */
export function AssignRecipeDialog({
  recipeName,
  disabled,
  canSubmit,
  buildPayload,
  onClose,
}: AssignRecipeDialogProps) {
  const { t } = useTranslation();
  const [clientId, setClientId] = useState<string | null>(null);
  const { contractId, isLoading, error, refetch } = useClientContractId(clientId);
  const { assign } = useRecipeMutations();
  const { run, isBusy } = useAction();

  // The toast and the closing wait for assign, so if it rejects, the dialog stays open with the
  // client still chosen.
  async function submit(): Promise<void> {
    if (!contractId || !canSubmit()) return;
    await assign(contractId, buildPayload(crypto.randomUUID()));
    showSuccessToast(t('nutrition.recipes.handedOver'));
    onClose();
  }

  // The dialog can't be dismissed while a submit is running. The alert about a missing contract
  // waits until the lookup has ended without an error, since a lookup that is loading or has
  // failed doesn't show that there is none.
  return (
    <Dialog
      open
      title={t('nutrition.recipes.giveToClientTitle')}
      description={t('nutrition.recipes.giveToClientDesc', { name: recipeName })}
      dismissable={!isBusy}
      hideClose={isBusy}
      onClose={onClose}
      footer={
        <DialogButtons
          label={t('nutrition.recipes.handOver')}
          isBusy={isBusy}
          disabled={disabled || isLoading || !contractId}
          onCancel={onClose}
          onConfirm={() => run(submit)}
        />
      }
    >
      <ClientPicker autoFocus value={clientId} disabled={isBusy} onChange={setClientId} />
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {clientId && !isLoading && !error && !contractId && (
        <p role="alert" className="mt-2 text-danger-ink">
          {t('nutrition.recipes.noContract')}
        </p>
      )}
    </Dialog>
  );
}
