import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select } from '@/components/ui';
import { useClientDay } from '@/hooks/use-client-day';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEntityCreate } from '@/hooks/use-entity';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { parseInputNumber } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { useHealthConsent } from '../../hooks/use-health-consent';
import { useLoggableMetrics } from '../../hooks/use-loggable-metrics';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import { isBooleanMetric } from '../../lib/entry-rules';
import { measuredAtFor, typedUnitFor, typedValueProblem } from '../../lib/log-entry';
import { metricScaleBounds } from '../../lib/metric-scale';
import { metricNeedsHealthConsent } from '../../lib/metric-settings';

export interface LogRequest {
  readonly metricId: string;
}

interface LogEntryFormProps {
  clientId: string;
  metrics: readonly ClientMetric[];
  /** A new request changes the metric and keeps what was typed. */
  request: LogRequest;
  onClose: () => void;
}

/** One measurement in the client's name. */
export function LogEntryForm({ clientId, metrics, request, onClose }: LogEntryFormProps) {
  const { t } = useTranslation();
  const { today, timezone } = useClientDay(clientId);
  const { loggable } = useLoggableMetrics(clientId, metrics);
  const create = useEntityCreate('metricEntries', { onSuccess: onClose });
  // Apart from the draft: a choice alone is nothing to save when the tab closes.
  const [choice, setChoice] = useState({ request, metricId: request.metricId });
  const { metricId } = choice.request === request ? choice : request;
  const metric = loggable.find(({ definition }) => definition.id === metricId)?.definition;
  const key = metric?.metric_key ?? '';
  const isBoolean = isBooleanMetric(key);
  const { withdrawn } = useHealthConsent(clientId).state;
  const isHidden = Boolean(
    metric && metricNeedsHealthConsent(metric) && withdrawn.has(metric.category),
  );
  const unit = typedUnitFor(metric?.unit, useUnitSystem());

  function valueProblem(text: string): string | false {
    if (!key) return t('clients.progress.form.needsMetric');
    if (isBoolean) return false;
    const problem = typedValueProblem(key, text);
    return problem !== null && t(`clients.progress.form.${problem}`, { ...metricScaleBounds(key) });
  }

  const form = useDraftForm({
    initial: { value: '', answer: 'yes', day: today, notes: '' },
    validate: ({ value, day }) => ({
      value: valueProblem(value),
      day: (!isWholeDay(day) || day > today) && t('clients.progress.form.needsDay'),
    }),
    save({ value, answer, day, notes }) {
      const { companyId, userId } = useAuthStore.getState();
      const typed = isBoolean ? null : parseInputNumber(value);
      return create.mutateAsync({
        user_id: clientId,
        metric_id: metricId,
        metric_key: key,
        value_number: typed === null ? null : unit.toStored(typed),
        value_boolean: isBoolean ? answer === 'yes' : null,
        measured_at: measuredAtFor(day, key, timezone),
        source_type: 'trainer',
        ...(notes.trim() && { notes: notes.trim() }),
        ...(companyId && { company_id: companyId }),
        ...(userId && { created_by: userId }),
      });
    },
    discard: onClose,
    // Half a number would become the client's measurement.
    asksOnClose: true,
  });
  // A device that delivers a metric closes it, also while somebody types its value.
  const [metricError, valueError] = key
    ? [undefined, form.errorOf('value')]
    : [form.errorOf('value')];
  return (
    <form
      noValidate
      onSubmit={form.onSubmit}
      className="grid max-w-160 grid-cols-3 items-start gap-4"
    >
      <Select
        label={t('clients.progress.form.metric')}
        options={[
          ...(metric ? [] : [{ value: '', label: '' }]),
          ...loggable.map(({ definition, name }) => ({ value: definition.id, label: name })),
        ]}
        value={metric?.id ?? ''}
        error={metricError}
        onChange={({ target }) => setChoice({ request, metricId: target.value })}
      />
      {isBoolean ? (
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
          inputMode="decimal"
          label={t('clients.progress.form.value')}
          unit={unit.label}
          {...form.field('value')}
          error={valueError}
        />
      )}
      <Input
        type="date"
        max={today}
        label={t('clients.progress.form.day')}
        {...form.field('day')}
      />
      <div className="col-span-full">
        <Input label={t('clients.progress.form.notes')} {...form.field('notes')} />
      </div>
      {isHidden && (
        <p className="col-span-full text-foreground-muted">{t('clients.progress.withdrawnHint')}</p>
      )}
      <FormButtons isSaving={form.isSaving} onCancel={onClose} />
    </form>
  );
}
