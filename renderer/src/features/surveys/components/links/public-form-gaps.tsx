/*
 * Warns about the parts of a survey that do not work through a public link: media content and file
 * questions. It renders nothing when there are none.
 */
import { type FormSchema, questionsOf } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { countMediaContentBlocks } from '../../lib/content-block';

/** What of a survey whoever opens it through a link neither sees nor can answer. */
export function PublicFormGaps({ schema }: { schema: FormSchema | null | undefined }) {
  const { t } = useTranslation();
  // Names the first file question only, by its title or, if that is empty, by its name.
  const fileQuestion = questionsOf(schema).find(({ type }) => type === 'file');
  const gaps = [
    countMediaContentBlocks(schema) > 0 && t('surveys.anamnese.settings.mediaWarning'),
    fileQuestion &&
      t('surveys.intake.errors.link.survey_has_file_question', {
        question: fileQuestion.title || fileQuestion.name,
      }),
  ];
  // The text serves as key, which works because the two warnings differ.
  return gaps.map(
    (gap) =>
      gap && (
        <p key={gap} className="flex gap-2 text-foreground-muted">
          <UIcon name="alert-triangle" size={14} className="mt-0.5 text-warning-ink" />
          <span className="wrap-anywhere min-w-0">{gap}</span>
        </p>
      ),
  );
}
