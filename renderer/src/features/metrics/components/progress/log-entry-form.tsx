/*
 * Lays out the form that records a single value for one of a client's metrics. The state, the
 * checks and the saving sit in `useLogEntryForm`; this component binds its results to the fields.
 * The chosen metric decides whether a yes/no choice or a number is asked for, and the two are kept
 * in separate form fields, `answer` and `value`.
 */
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select } from '@/components/ui';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { type LogEntryFormOptions, useLogEntryForm } from '../../hooks/use-log-entry-form';

/** One measurement in the client's name. */
export function LogEntryForm(props: LogEntryFormOptions) {
  const { t } = useTranslation();
  // The requested metric's id is the key of the value field. `autoFocus` acts only on mounting, so
  // a request for another metric mounts the field anew and brings the focus back to it.
  const { request, onClose } = props;
  // In the number field `error` comes after the spread binding, so `valueError` wins over an error
  // the binding may bring.
  const { form, metric, ...entry } = useLogEntryForm(props);
  // With `noValidate` the browser doesn't block submitting, so `max` and `step` only guide the
  // controls and the messages are those passed in as `error`.
  return (
    <form
      noValidate
      onSubmit={form.onSubmit}
      className="grid max-w-160 grid-cols-3 items-start gap-4"
    >
      <SearchableSelect
        label={t('common.metric')}
        options={entry.loggable.map(({ definition, name }) => ({
          value: definition.id,
          label: name,
        }))}
        value={metric?.id}
        error={entry.metricError}
        hint={entry.closedHint}
        onChange={entry.chooseMetric}
      />
      {entry.isBoolean ? (
        <Select
          key={request.metricId}
          autoFocus
          label={t('clients.progress.form.value')}
          options={(['yes', 'no'] as const).map((value) => ({
            value,
            label: t(`clients.progress.form.${value}`),
          }))}
          {...form.field('answer')}
        />
      ) : (
        <Input
          key={request.metricId}
          autoFocus
          type="number"
          step={entry.step}
          label={t('clients.progress.form.value')}
          unit={entry.unitLabel}
          {...form.field('value')}
          error={entry.valueError}
          hint={entry.addsUp && t('clients.progress.form.addsUp')}
        />
      )}
      <Input
        type="date"
        max={entry.today}
        label={t('clients.progress.form.day')}
        {...form.field('day')}
      />
      <div className="col-span-full">
        <Input label={t('common.note')} {...form.field('notes')} />
      </div>
      {entry.isHidden && (
        <p className="col-span-full text-foreground-muted">{t('clients.progress.withdrawnHint')}</p>
      )}
      <FormButtons isSaving={form.isSaving} onCancel={onClose} />
    </form>
  );
}
