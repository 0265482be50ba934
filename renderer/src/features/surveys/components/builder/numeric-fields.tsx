/*
 * Holds the property fields that deal with numbers: the bounds of a rating, the range of a slider
 * and the link from a question to a tracked metric. Each component reads the question and reports
 * a partial one through onChange, without state of its own. The three meet in the scale: choosing
 * a metric can overwrite the bounds that the other two edit, and a later edit there can move them
 * away from the metric again.
 */
import { isSameJson } from '@shared/core/canonical-json';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { metricScaleBounds } from '@shared/metrics/display';
import type { ProgressTracking, Question } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Select } from '@/components/ui';
import { MetricKeyCombobox } from '@/components/ui/metric-key-combobox';
import { SwitchRow } from '@/components/ui/switch-row';
import { ratingChoices, ratingScale } from '../../lib/form-factories';
import { ratingMax, scaleOf, sliderScale } from '../../lib/question-values';

interface FieldsProps {
  question: Question;
  onChange: (part: Partial<Question>) => void;
}

/** A stored bound outside the offered ones stays selectable. */
const boundOptions = (from: number, to: number, stored: number) =>
  [...new Set([...ratingChoices(from, to).map(({ text }) => text), String(stored)])].map(
    (value) => ({ value, label: value }),
  );

export function RatingFields({ question, onChange }: FieldsProps) {
  const { t } = useTranslation();
  // A missing minimum counts as 1. The select offers 0 to 1 for it and 2 to 10 for the maximum, so
  // a stored minimum of 3 is added at the end of its list.
  const [min, max] = [question.rateMin ?? 1, ratingMax(question)];
  // Both bounds go in together even if one changed, because the choices are handed over to fit the
  // new range: turning 1 to 5 into 0 to 5 calls this with 0 and 5.
  const rescale = (from: number, to: number) => onChange(ratingScale(from, to, question.choices));
  return (
    <div className="grid grid-cols-2 gap-2">
      <Select
        label={t('surveys.builder.scale.min')}
        value={String(min)}
        options={boundOptions(0, 1, min)}
        onChange={({ target }) => rescale(Number(target.value), max)}
      />
      <Select
        label={t('surveys.builder.scale.max')}
        value={String(max)}
        options={boundOptions(2, 10, max)}
        onChange={({ target }) => rescale(min, Number(target.value))}
      />
    </div>
  );
}

export function SliderFields({ question, onChange }: FieldsProps) {
  const { t } = useTranslation();
  // The fields show this scale but write to the question's own min, max and step. A null from the
  // input is written as undefined, which unsets that bound. Equal bounds, such as 5 and 5, or a
  // step of 0 bring up the alert, yet they are stored all the same.
  const scale = sliderScale(question);
  return (
    <div className="grid grid-cols-3 gap-2">
      {(['min', 'max', 'step'] as const).map((bound) => (
        <NumberInput
          key={bound}
          step="any"
          label={t(`surveys.builder.scale.${bound}`)}
          value={scale[bound]}
          onChange={(value) => onChange({ [bound]: value ?? undefined })}
        />
      ))}
      {(scale.max <= scale.min || scale.step <= 0) && (
        <p role="alert" className="col-span-full text-2xs text-danger-ink">
          {t('surveys.builder.scale.invalid')}
        </p>
      )}
    </div>
  );
}

/** The metric's own scale for a question that has one: its answers are recorded as they are. */
function scaleFor({ type, choices }: Question, metricKey: string): Partial<Question> {
  const { min, max } = metricScaleBounds(metricKey) ?? {};
  // A metric without both bounds leaves the question's scale untouched.
  if (min === undefined || max === undefined) return {};
  // For bounds of 1 and 10 a slider gets min 1, max 10 and step 1, while a rating also has its
  // choices passed along. Other question types keep what they have.
  if (type === 'rating') return ratingScale(min, max, choices);
  return type === 'slider' ? { min, max, step: 1 } : {};
}

export function TrackingFields({ question, onChange }: FieldsProps) {
  const { t } = useTranslation();
  const { metadata } = question;
  const tracking = metadata?.progressTracking;
  const unit = metricUnitFor(tracking?.metricKey ?? '');
  // Undefined for a metric without a scale; the hint then names the unit, if there is one.
  const metricScale = metricScaleBounds(tracking?.metricKey ?? '');
  // Compared with the metric's scale to warn when the two differ. They can part after the metric
  // was chosen, since the bounds stay editable.
  const scale = scaleOf(question);
  // Later spreads win: autoSave starts as true, a stored value replaces it, and the new part
  // replaces both. Switching tracking on for the first time gives autoSave true and enabled true,
  // while a stored autoSave of false survives. The scale is set only when the part names a metric,
  // so the two switches never reset the bounds. Scale and metric travel in one onChange, so there
  // is no step in between where they disagree.
  const change = (part: ProgressTracking) =>
    onChange({
      ...(part.metricKey && scaleFor(question, part.metricKey)),
      metadata: { ...metadata, progressTracking: { autoSave: true, ...tracking, ...part } },
    });
  return (
    <>
      <SwitchRow
        label={t('surveys.builder.tracking.enabled')}
        checked={tracking?.enabled}
        onChange={(enabled) => change({ enabled })}
      />
      {tracking?.enabled && (
        <>
          <MetricKeyCombobox
            label={t('common.metric')}
            value={tracking.metricKey}
            error={tracking.metricKey ? undefined : t('clients.habits.chooseMetric')}
            hint={
              metricScale
                ? t('surveys.builder.tracking.scale', metricScale)
                : unit && t('surveys.builder.tracking.unit', { unit })
            }
            onChange={(metricKey) => change({ metricKey })}
          />
          {metricScale && scale && !isSameJson(metricScale, scale) && (
            <p role="alert" className="text-2xs text-danger-ink">
              {t('surveys.builder.tracking.otherScale', scale)}
            </p>
          )}
          <SwitchRow
            label={t('surveys.builder.tracking.autoSave')}
            checked={tracking.autoSave}
            onChange={(autoSave) => change({ autoSave })}
          />
        </>
      )}
    </>
  );
}
