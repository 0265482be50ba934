/*
 * Builds the picker with which a day override names a replacement survey. The outer function binds
 * the client's surveys, and the inner one is called with the override's payload and reads and
 * writes its survey_id.
 */
import { textOrNull } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { Select } from '@/components/ui';
import type { DayOverridePanelProps } from '@/features/day-overrides/components/day-override-panel';
import type { SurveyListItem } from '../../lib/survey-records';

/** Chooses another of the client's surveys for one day. */
export const surveyReplacePicker =
  (surveys: readonly SurveyListItem[]): NonNullable<DayOverridePanelProps['replacePicker']> =>
  (payload, onChange) => (
    <SurveySelect
      surveys={surveys}
      surveyId={textOrNull(payload?.survey_id)}
      onChange={(survey_id) => onChange({ survey_id })}
    />
  );

interface SurveySelectProps {
  surveys: readonly SurveyListItem[];
  /**
   * Null when the payload names no survey. The select then gets an empty string, which keeps it
   * controlled.
   */
  surveyId: string | null;
  onChange: (surveyId: string) => void;
}

function SurveySelect({ surveys, surveyId, onChange }: SurveySelectProps) {
  const { t } = useTranslation();
  return (
    <Select
      label={t('surveys.panel.replacement')}
      placeholder={t('surveys.panel.chooseReplacement')}
      options={surveys.map(({ id, name }) => ({ value: id, label: name }))}
      value={surveyId ?? ''}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}
