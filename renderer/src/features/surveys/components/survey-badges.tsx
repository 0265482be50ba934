/*
 * Small badges that turn a survey's status, a survey's type and a question's type into a
 * translated label. Content blocks get a different tone from real questions.
 */
import { isContentBlock } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import type { SurveyStatus } from '../lib/survey-records';

const STATUS_TONES = { published: 'success', draft: 'warning', archived: 'default' } as const;

export function SurveyStatusBadge({ status }: { status: SurveyStatus }) {
  const { t } = useTranslation();
  return <Badge variant={STATUS_TONES[status]}>{t(`surveys.${status}`)}</Badge>;
}

export function SurveyTypeBadge({ type }: { type: string | null }) {
  const { t } = useTranslation();
  // An empty type counts as custom just like null, which is why this is || and not ??.
  return <Badge>{enumLabel(t, 'surveyType', type || 'custom')}</Badge>;
}

export function QuestionTypeBadge({ type }: { type: string }) {
  const { t } = useTranslation();
  return (
    <Badge variant={isContentBlock(type) ? 'info' : 'default'}>
      {enumLabel(t, 'questionType', type)}
    </Badge>
  );
}
