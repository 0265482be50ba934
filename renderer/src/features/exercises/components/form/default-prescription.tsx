import { jsonRecord } from '@shared/core/json-column';
import { useTranslation } from 'react-i18next';
import { enumLabel } from '@/lib/enum-label';
import { FormSection } from './form-section';

const show = (value: unknown) =>
  typeof value === 'object' ? JSON.stringify(value) : String(value);

export function DefaultPrescription({ prescription }: { prescription: unknown }) {
  const { t } = useTranslation();
  const entries = Object.entries(jsonRecord(prescription)).filter(([, value]) => value != null);
  if (entries.length === 0) return null;
  return (
    <FormSection title={t('workouts.exerciseForm.defaultPrescription')}>
      <dl className="flex flex-wrap gap-x-6 gap-y-2">
        {entries.map(([key, value]) => (
          <div key={key} className="min-w-0">
            <dt className="text-2xs text-foreground-subtle">
              {key === 'sets' ? t('workouts.exerciseForm.sets') : enumLabel(t, 'metricField', key)}
            </dt>
            <dd className="figures wrap-anywhere">{show(value)}</dd>
          </div>
        ))}
      </dl>
    </FormSection>
  );
}
