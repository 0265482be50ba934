/*
 * Offers a text field for a condition, and around it a visibility field that adds a list of
 * ready-made conditions. Both ways of entry hand a plain string to the same onChange, so a pick
 * replaces the whole typed condition. Text is passed on as typed, readable or not; the checks run
 * on render and only set the message at the field.
 */
import type { FormSchema, Page, Question } from '@shared/surveys/form-schema';
import { parseCondition } from '@shared/surveys/survey-expression';
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { missingAnswers, questionsBefore } from '../../lib/broken-conditions';
import { answerConditions } from '../../lib/question-values';

interface VisibilityFieldProps {
  schema: FormSchema;
  owner: Page | Question;
  onChange: (condition: string) => void;
}

interface ConditionFieldProps extends VisibilityFieldProps {
  label: string;
  value: string | undefined;
}

export function ConditionField({ schema, owner, label, value, onChange }: ConditionFieldProps) {
  const { t } = useTranslation();
  // The order matters: a blank condition is no problem, and only one that parses is searched for
  // missing answers. If none are missing, the join is an empty string and no message is built.
  function problem(): string | undefined {
    if (!value?.trim()) return undefined;
    if (!parseCondition(value)) return t('surveys.builder.unreadableCondition');
    const answers = missingAnswers(schema, owner, value).join(', ');
    return answers && t('surveys.builder.missingAnswers', { answers });
  }
  return (
    <Input
      label={label}
      className="font-mono"
      spellCheck={false}
      placeholder={t('surveys.builder.visibleIfPlaceholder')}
      value={value ?? ''}
      error={problem()}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}

/** When a page or a question is shown. The usual conditions can be picked instead of typed. */
export function VisibilityField({ schema, owner, onChange }: VisibilityFieldProps) {
  const { t } = useTranslation();
  const [yes, no] = [t('common.yes'), t('common.no')];
  // Compares by identity, so the owner must be the object held in this schema and not a copy. A
  // page as owner is no element of a page, so then no page counts as beside it.
  const isBeside = ({ elements }: Page) => elements.some((each) => each === owner);
  // Undefined for a question on the owner's own page; answerConditions is told of a page only when
  // it is another one.
  const otherPageOf = (question: Question) =>
    schema.pages.find((page) => page.elements.includes(question) && !isBeside(page));
  // Each option carries the condition text itself as its value, so a pick can be stored as it is.
  // The select finds its current option by exact text: a typed condition that differs by a single
  // space shows as nothing picked. Answers of true and false are shown as the translated yes and
  // no, others as they are.
  const options = questionsBefore(schema, owner).flatMap((question) =>
    answerConditions(question, otherPageOf(question)).map(({ answer, condition }) => ({
      value: condition,
      label: `${question.title || question.name} · ${answer === true ? yes : answer === false ? no : answer}`,
    })),
  );
  return (
    <div className="flex flex-col gap-2">
      <ConditionField
        schema={schema}
        owner={owner}
        label={t('surveys.builder.visibleIf')}
        value={owner.visibleIf}
        onChange={onChange}
      />
      {options.length > 0 && (
        <Select
          aria-label={t('surveys.builder.pickCondition')}
          placeholder={t('surveys.builder.pickCondition')}
          options={options}
          value={options.find(({ value }) => value === owner.visibleIf)?.value ?? ''}
          onChange={({ target }) => onChange(target.value)}
        />
      )}
    </div>
  );
}
