/*
 * Proposes the dates and switches of a contract's renewal, lets the user change them and sends the
 * result. Only what the user has changed is kept in state; the rest is worked out at each render
 * from the contract and today's date. The fields and the request both use the merged `values`, so
 * what is on screen is what is sent. A successful renewal doesn't call `onClose` here.
 */
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { SwitchRow } from '@/components/ui/switch-row';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import type { ClientContract } from '@/lib/contract-name';
import { todayLocalKey } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { useRenewContract } from '../hooks/use-contracts';
import { proposedEnd, type RenewalDraft, renewalDefaults } from '../lib/renewal-defaults';

/**
 * Each pair holds the key in the draft and the last part of the label's translation key.
 */
const DATES = [
  ['start_date', 'newStartDate'],
  ['end_date', 'newEndDate'],
] as const;
const SWITCHES = [
  ['auto_renew', 'autoRenewNext'],
  ['copy_custom_fields', 'copyCustomFields'],
] as const;
/**
 * Compared by identity: every edit makes a new object, so the form counts as unsent even after the
 * user has typed the proposed value again.
 */
const UNTOUCHED: Partial<RenewalDraft> = {};

export function RenewContractPanel({
  contract,
  onClose,
}: {
  contract: ClientContract;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const [edits, setEdits] = useState(UNTOUCHED);
  // Each date follows the one before it until it is typed: the contract's own end may still change.
  const today = todayLocalKey();
  const edited = { ...renewalDefaults(contract, today), ...edits };
  // The order matters: a typed end in `edited` replaces the one proposed from the start. If only
  // the start is typed, as 2021-02-01, the end becomes 2022-02-01. An end that was cleared stays
  // cleared, since its key is still among the edits.
  const values = { end_date: proposedEnd(edited.start_date), ...edited };
  const renew = useRenewContract(contract.id);
  useUnsentGuard({ isUnsent: edits !== UNTOUCHED, isSending: renew.isPending, discard: onClose });
  const heading = t('contracts.detail.renewHeading');

  function submit(event: FormEvent): void {
    event.preventDefault();
    // A second submit while the first is under way would ask for the same renewal twice.
    if (renew.isPending) return;
    // A cleared date field holds an empty string, which is sent as null for no end date.
    renew.mutate({ ...values, end_date: values.end_date || null });
  }

  return (
    <form aria-label={heading} onSubmit={submit} className="flex max-w-160 flex-col gap-3">
      <div className="flex items-center justify-between">
        <h2 className="font-semibold">{heading}</h2>
        <GlyphButton
          type="button"
          icon="close"
          label={t('contracts.detail.close')}
          disabled={renew.isPending}
          onClick={onClose}
        />
      </div>
      <p className="text-foreground-muted">{t('contracts.detail.renewIntro')}</p>
      <div className="grid grid-cols-2 gap-4">
        {DATES.map(([name, label]) => (
          <Input
            key={name}
            type="date"
            required={name === 'start_date'}
            min={(name === 'end_date' && values.start_date) || undefined}
            label={t(`contracts.detail.${label}`)}
            hint={
              name === 'start_date' && values.start_date < today
                ? t('contracts.detail.coversPast')
                : undefined
            }
            value={values[name]}
            onChange={({ target }) => setEdits({ ...edits, [name]: target.value })}
          />
        ))}
      </div>
      {SWITCHES.map(([name, label]) => (
        <SwitchRow
          key={name}
          label={t(`contracts.detail.${label}`)}
          checked={values[name]}
          onChange={(checked) => setEdits({ ...edits, [name]: checked })}
        />
      ))}
      <FormButtons submitLabel={heading} isSaving={renew.isPending} onCancel={onClose} />
      {renew.error && (
        <p role="alert" className="text-danger-ink">
          {friendlyError(renew.error)}
        </p>
      )}
    </form>
  );
}
