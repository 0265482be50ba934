import { isDayKey } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select } from '@/components/ui';
import { useClientDay } from '@/hooks/use-client-day';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEntityCreate } from '@/hooks/use-entity';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { useAuthStore } from '@/stores/auth-store';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import { isBooleanMetric } from '../../lib/entry-rules';
import { measuredAtFor, parseTypedValue, typedUnitFor } from '../../lib/log-entry';
import { metricScaleBounds } from '../../lib/metric-scale';

interface LogEntryFormProps {
  clientId: string;
  /** Those that may be typed. */
  metrics: readonly ClientMetric[];
  initialMetricId: string;
  onClose: () => void;
}

/** One measurement in the client's name. */
export function LogEntryForm({ clientId, metrics, initialMetricId, onClose }: LogEntryFormProps) {
  const { t } = useTranslation();
  const system = useUnitSystem();
  const { today, timezone } = useClientDay(clientId);
  const create = useEntityCreate('metricEntries', { onSuccess: onClose });

  function chosen(metricId: string) {
    const metric = metrics.find(({ definition }) => definition.id === metricId)?.definition;
    const key = metric?.metric_key ?? '';
    return { key, isBoolean: isBooleanMetric(key), unit: typedUnitFor(metric?.unit, system) };
  }

  function valueProblem(key: string, text: string): string | false {
    const value = parseTypedValue(text);
    if (value === null) return t('clients.progress.form.needsNumber');
    const bounds = metricScaleBounds(key);
    const isOutside = bounds !== null && (value < bounds.min || value > bounds.max);
    return isOutside && t('clients.progress.form.outsideScale', bounds);
  }

  const form = useDraftForm({
    initial: { metricId: initialMetricId, value: '', answer: 'yes', day: today, notes: '' },
    validate({ metricId, value, day }) {
      const { key, isBoolean } = chosen(metricId);
      return {
        metricId: !key && t('clients.progress.form.needsMetric'),
        value: !isBoolean && valueProblem(key, value),
        day: (!isDayKey(day) || day > today) && t('clients.progress.form.needsDay'),
      };
    },
    save({ metricId, value, answer, day, notes }) {
      const { key, isBoolean, unit } = chosen(metricId);
      const { companyId, userId } = useAuthStore.getState();
      const typed = isBoolean ? null : parseTypedValue(value);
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
  });
  const { isBoolean, unit } = chosen(form.values.metricId);

  return (
    <form
      noValidate
      onSubmit={form.onSubmit}
      className="grid max-w-160 grid-cols-3 items-start gap-4"
    >
      <Select
        label={t('clients.progress.form.metric')}
        options={metrics.map(({ definition, name }) => ({ value: definition.id, label: name }))}
        {...form.field('metricId')}
      />
      {isBoolean ? (
        <Select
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
          autoFocus
          inputMode="decimal"
          label={t('clients.progress.form.value')}
          unit={unit.label}
          {...form.field('value')}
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
      <FormButtons isSaving={form.isSaving} onCancel={onClose} />
    </form>
  );
}
