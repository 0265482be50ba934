/*
 * Lets the author try out a form with its pages, branching and locks. Answers live in local state;
 * each change runs through the evaluation hook, whose result decides what renderQuestion shows and
 * is also handed to FormLayout. Each question gets a frame with its label and description, and
 * PreviewControl draws the input inside it.
 */
import {
  type Answers,
  answerTo,
  type FormSchema,
  isAnswerable,
  type Question,
} from '@shared/surveys/form-schema';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSurveyEvaluation } from '../../hooks/use-survey-evaluation';
import { ContentBlockDisplay } from '../answers/content-block-display';
import { FormLayout } from '../answers/form-layout';
import { PreviewControl } from './preview-control';

/** The form as a respondent meets it. Answers only steer the branching and are kept nowhere. */
export function FormPreview({ schema }: { schema: FormSchema | null }) {
  const { t } = useTranslation();
  const [answers, setAnswers] = useState<Answers>({});
  const evaluation = useSurveyEvaluation(schema, answers);

  function renderQuestion(question: Question) {
    // Hiding a question leaves its answer in the state, so the answer is there again when the
    // question returns.
    if (!evaluation.isVisible(question)) return null;
    // Content blocks take no answer, so they skip the fieldset, label and control.
    if (!isAnswerable(question.type)) return <ContentBlockDisplay block={question} />;
    // Answers are stored under the name and not the id, so questions with the same name write to
    // the same entry.
    const { name, title, description, required } = question;
    const label = title || name || t('surveys.builder.untitledQuestion');
    // Either condition is enough to lock. The disabled fieldset then switches off the native
    // controls inside it, which is why PreviewControl is told nothing of the lock.
    const isLocked =
      !evaluation.holds(question.enableIf, true) || evaluation.holds(question.readOnlyIf, false);
    return (
      <fieldset disabled={isLocked} className="flex min-w-0 flex-col gap-1">
        <legend className="mb-1 font-medium">
          {label}
          {required && (
            <span title={t('surveys.form.required')} className="text-foreground-muted">
              {' '}
              *
            </span>
          )}
        </legend>
        {description && <p className="text-2xs text-foreground-muted">{description}</p>}
        <PreviewControl
          question={question}
          label={label}
          value={answerTo(answers, name)}
          onChange={(value) => setAnswers({ ...answers, [name]: value })}
        />
      </fieldset>
    );
  }

  return (
    <div className="flex max-w-160 flex-col gap-6">
      <FormLayout
        schema={schema}
        evaluation={evaluation}
        layout="paged"
        renderQuestion={renderQuestion}
      />
      <p className="text-2xs text-foreground-subtle">{t('surveys.builder.previewNote')}</p>
    </div>
  );
}
