/*
 * Collects a new offer and stores it as a draft. The price stays text while it is typed;
 * `parseCents` judges it in the validation and converts it again for the write. A successful write
 * closes the form, as cancelling does.
 */
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select } from '@/components/ui';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useCreateOffer } from '../hooks/use-payments';
import { parseCents } from '../lib/offers';

/**
 * Each kind and interval also completes a translation key, such as `payments.serviceKind.package`,
 * so a new value needs its words too.
 */
const KINDS = ['subscription', 'package', 'session'] as const;
const INTERVALS = ['week', 'month', 'year'] as const;
const CURRENCIES = ['eur', 'chf', 'gbp', 'usd'];

export function OfferForm({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const create = useCreateOffer();
  // Every field starts as a string, and the price is left blank so that no amount is suggested.
  const form = useDraftForm({
    initial: {
      title: '',
      service_kind: 'subscription',
      price: '',
      currency: 'eur',
      interval: 'month',
    },
    // An entry is the message or `false`. A title of blanks counts as empty, and “0” fails like
    // “1.234”, since `parseCents` gives null for both.
    validate: ({ title, price }) => ({
      title: !title.trim() && t('payments.form.titleRequired'),
      price: parseCents(price) === null && t('payments.form.priceInvalid'),
    }),
    // The interval keeps its value while its field is hidden. Someone who picks `year` and then
    // switches to `package` thus sends null, not a stale `year`. A rejected write skips `onClose`,
    // so the input stays on screen.
    save: ({ title, service_kind, price, currency, interval }) =>
      create
        .mutateAsync({
          title: title.trim(),
          service_kind,
          price_amount: parseCents(price) ?? 0,
          currency,
          interval: service_kind === 'subscription' ? interval : null,
          status: 'draft',
        })
        .then(onClose),
    discard: onClose,
  });
  return (
    <form
      aria-label={t('payments.offers.new')}
      onSubmit={form.onSubmit}
      className="grid max-w-160 grid-cols-3 gap-4 pb-4"
    >
      <div className="col-span-2">
        <Input autoFocus label={t('common.title')} {...form.field('title')} />
      </div>
      <Select
        label={t('common.type')}
        options={KINDS.map((value) => ({ value, label: t(`payments.serviceKind.${value}`) }))}
        {...form.field('service_kind')}
      />
      <Input
        type="number"
        min={0}
        step={0.01}
        label={t('payments.form.price')}
        {...form.field('price')}
      />
      <Select
        label={t('payments.form.currency')}
        options={CURRENCIES.map((value) => ({ value, label: value.toUpperCase() }))}
        {...form.field('currency')}
      />
      {form.values.service_kind === 'subscription' && (
        <Select
          label={t('payments.form.interval')}
          options={INTERVALS.map((value) => ({ value, label: t(`payments.interval.${value}`) }))}
          {...form.field('interval')}
        />
      )}
      <FormButtons
        submitLabel={t('payments.form.create')}
        isSaving={form.isSaving}
        onCancel={onClose}
      />
    </form>
  );
}
