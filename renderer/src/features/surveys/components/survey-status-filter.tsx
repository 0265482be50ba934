/*
 * A select for one survey status or all of them. The select works with strings, so null travels as
 * 'all', and on the way back whatever is not a known status, 'all' included, becomes null.
 */
import { useTranslation } from 'react-i18next';
import { CustomSelect } from '@/components/ui/custom-select';
import { SURVEY_STATUSES, type SurveyStatus } from '../lib/survey-records';

interface SurveyStatusFilterProps {
  value: SurveyStatus | null;
  onChange: (status: SurveyStatus | null) => void;
  className: string;
}

export function SurveyStatusFilter({ value, onChange, className }: SurveyStatusFilterProps) {
  const { t } = useTranslation();
  return (
    <CustomSelect
      aria-label={t('common.status')}
      className={className}
      value={value ?? 'all'}
      options={[
        { value: 'all', label: t('surveys.list.allStatuses') },
        ...SURVEY_STATUSES.map((status) => ({ value: status, label: t(`surveys.${status}`) })),
      ]}
      onChange={(chosen) => onChange(SURVEY_STATUSES.find((status) => status === chosen) ?? null)}
    />
  );
}
