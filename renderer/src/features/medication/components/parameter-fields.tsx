/*
 * Shows the model parameters of one substance beside the facts of its reference, or a hint when it
 * has none. The form belongs to the parent: each input sends a patch with the one field that
 * changed, and the new form comes back as a prop. ReferenceFacts only displays, apart from a
 * button that opens the source.
 */
import { useTranslation } from 'react-i18next';
import { Button, Input, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { formatUpTo } from '@/lib/format';
import { openExternal } from '@/lib/open-external';
import type { MedicationReference } from '../lib/references';
import { type ParameterForm, type Substance, supportsConcentration } from '../lib/substances';

interface ParameterFieldsProps {
  substance: Substance;
  form: ParameterForm;
  /**
   * Gets only the changed field, so the receiver has to merge it into the form it keeps.
   */
  onChange: (patch: Partial<ParameterForm>) => void;
}

export function ParameterFields({ substance, form, onChange }: ParameterFieldsProps) {
  const { t } = useTranslation();
  // Serves the fields that hold text. The name is both the key in the form and the end of the
  // translation key. Concentration is left out because it is a checkbox.
  const field = (name: Exclude<keyof ParameterForm, 'concentration'>) => (
    <Input
      type="number"
      step="any"
      min={0}
      label={t(`medication.${name}`)}
      value={form[name]}
      onChange={({ target }) => onChange({ [name]: target.value })}
    />
  );
  // Availability and litres follow the flag in the form. Unticking the checkbox hides them but
  // patches concentration alone, so their values are there again when it is ticked.
  return (
    <div className="grid grid-cols-2 items-start gap-6">
      <div className="grid grid-cols-2 items-end gap-3">
        {field('halfLife')}
        {field('absorption')}
        {supportsConcentration(substance) && (
          <Checkbox
            className="col-span-full"
            label={t('medication.concentration')}
            checked={form.concentration}
            onChange={({ target }) => onChange({ concentration: target.checked })}
          />
        )}
        {form.concentration && field('availability')}
        {form.concentration && field('litres')}
      </div>
      {substance.reference ? (
        <ReferenceFacts reference={substance.reference} />
      ) : (
        <p className="text-2xs text-foreground-muted">{t('medication.customHint')}</p>
      )}
    </div>
  );
}

/**
 * The value of checked decides two things together: anything but 'primary' adds the warning and
 * labels the button as a search instead of an open source.
 */
function ReferenceFacts({ reference }: { reference: MedicationReference }) {
  const { t } = useTranslation();
  const {
    halfLifeHours,
    rangeHours,
    valueType,
    formulation,
    notes = [],
    checked,
    source,
  } = reference;
  // Without a range both stay undefined. That does no harm, as the range entry in facts is then
  // undefined too and is filtered out.
  const [low, high] = rangeHours?.map((hours) => formatUpTo(hours, 2)) ?? [];
  // In display order. Missing entries are dropped before joining, so no separator is left hanging.
  const facts = [
    t('medication.referenceValue', { hours: formatUpTo(halfLifeHours, 2) }),
    t(`medication.valueType.${valueType}`),
    rangeHours && t('medication.range', { low, high }),
    formulation,
  ];
  return (
    <div className="flex flex-col items-start gap-1 text-2xs text-foreground-muted">
      <p>{facts.filter(Boolean).join(' · ')}</p>
      {checked !== 'primary' && (
        <p className="flex items-start gap-1.5 text-warning-ink">
          <UIcon name="alert-triangle" size={14} className="mt-px shrink-0" />
          {t('medication.unchecked')}
        </p>
      )}
      {notes.map((note) => (
        <p key={note}>{t(`medication.notes.${note}`)}</p>
      ))}
      <Button
        variant="ghost"
        size="sm"
        className="-ml-2"
        title={source}
        onClick={() => openExternal(source)}
      >
        <UIcon name="external-link" size={14} />
        {t(checked === 'primary' ? 'medication.openSource' : 'medication.searchSource')}
      </Button>
    </div>
  );
}
