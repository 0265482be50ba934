/*
 * Shows a form with its answers for reading. The schema and answers are evaluated together to
 * learn which pages and questions were asked. FormLayout walks the pages and calls back for each
 * element, and the callback picks a content block, an answer or a note that the question wasn't
 * asked.
 */
import {
  type Answers,
  answerTo,
  type FormSchema,
  isAnswerable,
  type Question,
} from '@shared/surveys/form-schema';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { useSurveyEvaluation } from '../../hooks/use-survey-evaluation';
import { QuestionTypeBadge } from '../survey-badges';
import { AnswerValue } from './answer-value';
import { ContentBlockDisplay } from './content-block-display';
import { FormLayout } from './form-layout';

interface FormRendererProps {
  schema: FormSchema | null;
  answers: Answers | null;
  layout?: 'inline' | 'paged';
  className?: string;
}

/** A filled-in form. A question that was branched away reads as not asked, never as declined. */
export function FormRenderer({ schema, answers, layout = 'inline', className }: FormRendererProps) {
  const evaluation = useSurveyEvaluation(schema, answers);

  function renderQuestion(question: Question, isPageAsked: boolean): ReactNode {
    // Content blocks come first because they have no answer to judge, so they show in full even on
    // a page that wasn't asked.
    if (!isAnswerable(question.type)) return <ContentBlockDisplay block={question} />;
    // The page already has its note and is dimmed, so the card shows just title and type. Dimming
    // it again would multiply the opacities: 0.7 × 0.7 = 0.49.
    if (!isPageAsked) return <AnswerCard question={question} isAsked={false} />;
    // On an asked page the question's own outcome decides. If it wasn't asked, its condition is
    // shown and a value still held in the answers is not.
    const isAsked = !evaluation.wasNotAsked(question.name);
    return (
      <AnswerCard question={question} isAsked={isAsked} className={cn(!isAsked && 'opacity-70')}>
        {question.description && (
          <p className="text-2xs text-foreground-subtle">{question.description}</p>
        )}
        {isAsked ? (
          <AnswerValue question={question} value={answerTo(answers, question.name)} />
        ) : (
          <NotAsked condition={question.visibleIf?.trim()} />
        )}
      </AnswerCard>
    );
  }

  return (
    <FormLayout
      schema={schema}
      evaluation={evaluation}
      layout={layout}
      renderQuestion={renderQuestion}
      className={className}
    />
  );
}

/**
 * Title, name and a general label are tried in that order, and an empty title falls through as
 * well.
 */
function AnswerCard({
  question,
  isAsked,
  className,
  children,
}: {
  question: Question;
  /**
   * When false it also hides the required mark, which would make no sense on a question that never
   * came up.
   */
  isAsked: boolean;
  className?: string;
  children?: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <div className={cn('flex flex-col gap-1', className)}>
      <div className="flex items-center gap-2">
        <span className="font-medium text-foreground-muted">
          {question.title || question.name || t('surveys.form.untitled')}
        </span>
        <QuestionTypeBadge type={question.type} />
        {question.required && isAsked && (
          <span className="shrink-0 text-2xs text-foreground-subtle">
            {t('surveys.form.required')}
          </span>
        )}
      </div>
      {children}
    </div>
  );
}

/**
 * The caller trims the condition, so one made of blanks arrives empty and only the plain note is
 * shown.
 */
function NotAsked({ condition }: { condition: string | undefined }) {
  const { t } = useTranslation();
  return (
    <p className="flex flex-wrap items-center gap-x-2 text-foreground-muted">
      <UIcon name="eye-off" size={14} />
      <span>{t('surveys.form.notAsked')}</span>
      {condition && (
        <code className="font-mono text-2xs">
          {t('surveys.form.notAskedCondition', { condition })}
        </code>
      )}
    </p>
  );
}
