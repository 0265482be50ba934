/*
 * Offers the medication references in a searchable list and passes the chosen id to the parent,
 * reporting searches and choices as usage on the way.
 */
import { useTranslation } from 'react-i18next';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useMedicationUsage } from '../hooks/use-medication-usage';
import { medicationReferenceOptions, referenceName } from '../lib/references';
import { CUSTOM } from '../lib/substances';

interface ReferenceSelectProps {
  value: string;
  includeUnmapped?: boolean;
  onChange: (id: string) => void;
}

export function ReferenceSelect({ value, includeUnmapped, onChange }: ReferenceSelectProps) {
  const { t, i18n } = useTranslation();
  const report = useMedicationUsage();
  // The empty value for unmapped is offered only while nothing is typed. CUSTOM closes the list
  // for every term, so a search without matches still leaves a choice.
  const find = (term: string) => [
    ...(includeUnmapped && !term.trim() ? [{ value: '', label: t('medication.unmapped') }] : []),
    ...medicationReferenceOptions(term, value, i18n.language).map((reference) => ({
      value: reference.id,
      label: `${referenceName(reference, i18n.language)} · ${reference.formulation}`,
    })),
    { value: CUSTOM, label: t('medication.custom') },
  ];
  // Input events bubble, so the wrapper notices typing in the search field.
  return (
    <div className="min-w-0" onInput={() => report('search')}>
      <SearchableSelect
        label={t('medication.substance')}
        options={find('')}
        find={find}
        value={value}
        onChange={(id) => {
          report('add');
          onChange(id);
        }}
      />
    </div>
  );
}
