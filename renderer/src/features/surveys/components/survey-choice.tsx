/*
 * A button showing a survey's name, type, question count and, if there is one, its description. It
 * holds no selection itself: the parent passes chosen and reacts to onChoose.
 */
import { useTranslation } from 'react-i18next';
import type { SurveyListItem } from '../lib/survey-records';
import { SurveyTypeBadge } from './survey-badges';

interface SurveyChoiceProps {
  survey: SurveyListItem;
  /**
   * Left out, it also leaves out aria-pressed, and the row is a plain button. With true or false
   * it is announced as a toggle, and true gives it the accent background.
   */
  chosen?: boolean;
  onChoose: () => void;
}

/** A survey in a list to pick from. */
export function SurveyChoice({ survey, chosen, onChoose }: SurveyChoiceProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-pressed={chosen}
      onClick={onChoose}
      className="block w-full rounded-control px-2 py-2 text-left -outline-offset-2 hover:bg-surface-2 aria-pressed:bg-accent-surface"
    >
      <span className="flex items-center gap-2">
        <span className="truncate font-medium" title={survey.name}>
          {survey.name}
        </span>
        <SurveyTypeBadge type={survey.surveyType} />
        <span className="ml-auto shrink-0 text-2xs text-foreground-muted">
          {t('surveys.questionCount', { count: survey.questionCount })}
        </span>
      </span>
      {survey.description && (
        <span className="block truncate text-2xs text-foreground-muted">{survey.description}</span>
      )}
    </button>
  );
}
