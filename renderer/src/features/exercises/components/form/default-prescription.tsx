/*
 * Shows the default prescription of an exercise for reading, with one row of labelled values per
 * set. The stored value is turned into a record, split into lines of keys and values, and labelled
 * through the set fields' registry names. Nothing is rendered when no line remains.
 */
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { SET_SPEC_WIRE_FIELDS } from '@shared/training/set-spec';
import { useTranslation } from 'react-i18next';
import { enumLabel } from '@/lib/enum-label';
import { FormSection } from './form-section';

/** A prescription holds either a list of sets, or their number beside the targets of all. */
function linesOf(prescription: UnknownRecord) {
  const { sets } = prescription;
  // Three sets of 10 as { sets: 3, reps: 10 } give one line with both values. With { sets: [{
  // reps: 10 }, {}] } the empty set is dropped and one line remains; fields beside such a list are
  // not shown. Values other than numbers and strings are skipped.
  return (Array.isArray(sets) ? sets.filter(isRecord) : [prescription])
    .map((line) =>
      Object.entries(line).filter(([, value]) => ['number', 'string'].includes(typeof value)),
    )
    .filter((targets) => targets.length > 0);
}

/**
 * One field may be stored under several names, which all lead to the same registry name. A key
 * that no field knows is kept as it is.
 */
const metricOf = (key: string) =>
  SET_SPEC_WIRE_FIELDS.find(({ read }) => read.some((name) => name === key))?.registry ?? key;

export function DefaultPrescription({ prescription }: { prescription: unknown }) {
  const { t } = useTranslation();
  const lines = linesOf(jsonRecord(prescription));
  if (lines.length === 0) return null;
  // A number of sets has its own text; the other keys are labelled as metrics.
  const labelOf = (key: string) =>
    key === 'sets' ? t('workouts.exerciseForm.sets') : enumLabel(t, 'metricField', metricOf(key));
  return (
    <FormSection title={t('workouts.exerciseForm.defaultPrescription')}>
      {lines.map((targets, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines are read-only
        <dl key={index} className="flex flex-wrap gap-x-6 gap-y-2">
          {targets.map(([key, value]) => (
            <div key={key} className="min-w-0">
              <dt className="text-2xs text-foreground-subtle">{labelOf(key)}</dt>
              <dd className="figures wrap-anywhere">{String(value)}</dd>
            </div>
          ))}
        </dl>
      ))}
    </FormSection>
  );
}
