/*
 * A select for the survey type. The chosen string is looked up among the known types, and the
 * current value is kept if it matches none.
 */
import { useTranslation } from 'react-i18next';
import { Select } from '@/components/ui';
import { SURVEY_TYPES, type SurveyType } from '../lib/survey-records';

export function SurveyTypeSelect({
  value,
  onChange,
}: {
  value: SurveyType;
  onChange: (type: SurveyType) => void;
}) {
  const { t } = useTranslation();
  return (
    <Select
      label={t('surveys.fields.type')}
      value={value}
      options={SURVEY_TYPES.map((type) => ({ value: type, label: t(`surveys.type.${type}`) }))}
      onChange={({ target }) =>
        onChange(SURVEY_TYPES.find((type) => type === target.value) ?? value)
      }
    />
  );
}
