/*
 * Shows the fields for one selected question or content block and reports each change upwards,
 * keeping no copy of the question itself. The type decides which editors appear. Most of them hand
 * a partial question to change, which wraps it in an edit function for onEdit, while media and
 * text blocks send such functions directly. AnswerKeyField alone holds local state, because the
 * text being typed may differ from the key that is stored.
 */
import { isOneOf } from '@shared/core/guards';
import {
  CHOICE_TYPES,
  elementsOf,
  type FormSchema,
  isAnswerable,
  NUMERIC_TYPES,
  type Question,
} from '@shared/surveys/form-schema';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input, Textarea } from '@/components/ui';
import { Disclosure } from '@/components/ui/disclosure';
import { GlyphButton } from '@/components/ui/glyph-button';
import { SwitchRow } from '@/components/ui/switch-row';
import { enumLabel } from '@/lib/enum-label';
import type { BlockUploads } from '../../hooks/use-block-uploads';
import { isInCondition } from '../../lib/broken-conditions';
import { blockMediaType, withContent } from '../../lib/content-block';
import type { QuestionEdit } from '../../lib/form-edits';
import { ChoicesEditor } from './choices-editor';
import { ConditionField, VisibilityField } from './condition-field';
import { MarkdownEditor } from './markdown-editor';
import { MediaFields } from './media-fields';
import { RatingFields, SliderFields, TrackingFields } from './numeric-fields';
import { SideSection } from './side-section';

interface QuestionPropertiesProps {
  /**
   * Must contain the very object passed as question, since the check for duplicate keys tells the
   * two apart by identity. A copy would find its own name taken.
   */
  schema: FormSchema;
  question: Question;
  /**
   * Puts the cursor in the title field when it mounts. Turning true later does not move the focus.
   */
  isNew: boolean;
  uploads: BlockUploads;
  /**
   * Takes a function from the current question to the next one, not a finished question, so an
   * edit does not write back fields that have changed since this render.
   */
  onEdit: (edit: QuestionEdit) => void;
  onClose: () => void;
}

export function QuestionProperties({
  schema,
  question,
  isNew,
  uploads,
  onEdit,
  onClose,
}: QuestionPropertiesProps) {
  const { t } = useTranslation();
  const { type } = question;
  const isQuestion = isAnswerable(type);
  // Doubles as the switch for the media fields, which are left out when the type has no media
  // type.
  const mediaType = blockMediaType(type);
  // The merge is shallow: a part that holds metadata replaces all of it. That is why the text of a
  // content_text block goes through withContent, which starts from the content already there.
  const change = (part: Partial<Question>) => onEdit((now) => ({ ...now, ...part }));
  const fields = { question, onChange: change };
  return (
    <SideSection
      title={enumLabel(t, 'questionType', type)}
      actions={
        <GlyphButton icon="close" label={t('surveys.builder.backToPage')} onClick={onClose} />
      }
    >
      <Input
        autoFocus={isNew}
        label={t(isQuestion ? 'surveys.builder.question' : 'common.title')}
        value={question.title ?? ''}
        onChange={({ target }) => change({ title: target.value })}
      />
      {isQuestion && (
        <>
          <Textarea
            rows={2}
            label={t('surveys.builder.helpText')}
            value={question.description ?? ''}
            onChange={({ target }) => change({ description: target.value })}
          />
          <SwitchRow
            label={t('surveys.form.required')}
            checked={question.required}
            onChange={(required) => change({ required })}
          />
        </>
      )}
      {isOneOf(CHOICE_TYPES, type) && (
        <ChoicesEditor
          choices={question.choices ?? []}
          isInCondition={(value) => isInCondition(schema, value)}
          onChange={(choices) => change({ choices })}
        />
      )}
      {type === 'rating' && <RatingFields {...fields} />}
      {type === 'slider' && <SliderFields {...fields} />}
      {isOneOf(NUMERIC_TYPES, type) && <TrackingFields {...fields} />}
      {type === 'html' && (
        <MarkdownEditor
          questionId={question.id}
          value={question.html ?? ''}
          onChange={(html) => change({ html })}
        />
      )}
      {type === 'content_text' && (
        <MarkdownEditor
          questionId={question.id}
          value={question.metadata?.content?.text ?? ''}
          onChange={(text) =>
            onEdit((block) => withContent(block, (content) => ({ ...content, text })))
          }
        />
      )}
      {mediaType && (
        <MediaFields block={question} mediaType={mediaType} uploads={uploads} onEdit={onEdit} />
      )}
      <VisibilityField
        schema={schema}
        owner={question}
        onChange={(visibleIf) => change({ visibleIf })}
      />
      {isQuestion && (
        <Disclosure title={t('surveys.builder.advanced')}>
          <AnswerKeyField schema={schema} {...fields} />
          <ConditionField
            schema={schema}
            owner={question}
            label={t('surveys.builder.enableIf')}
            value={question.enableIf}
            onChange={(enableIf) => change({ enableIf })}
          />
          <ConditionField
            schema={schema}
            owner={question}
            label={t('surveys.builder.readOnlyIf')}
            value={question.readOnlyIf}
            onChange={(readOnlyIf) => change({ readOnlyIf })}
          />
        </Disclosure>
      )}
    </SideSection>
  );
}

/**
 * Applied with every keystroke, since the tab may close next. While a key is refused, the question
 * keeps the one from before, not half a new one.
 */
function AnswerKeyField({
  schema,
  question,
  onChange,
}: {
  schema: FormSchema;
  question: Question;
  onChange: (part: Partial<Question>) => void;
}) {
  const { t } = useTranslation();
  // Undefined while nobody is editing, when the field shows question.name. The text is kept as
  // typed, with its spaces, and before is the key to fall back on.
  const [typing, setTyping] = useState<{ text: string; before: string }>();
  // Refuses an empty key, one with a curly brace, and one that another element of the schema
  // bears. Callers trim first, so a key of mere spaces counts as empty.
  const isUsable = (key: string) =>
    /^[^{}]+$/.test(key) &&
    !elementsOf(schema).some((other) => other !== question && other.name === key);
  const isRefused = typing !== undefined && !isUsable(typing.text.trim());
  return (
    <Input
      label={t('surveys.builder.answerKey')}
      hint={t('surveys.builder.answerKeyHint')}
      error={isRefused ? t('surveys.builder.answerKeyInvalid') : undefined}
      className="font-mono"
      spellCheck={false}
      value={typing?.text ?? question.name}
      onChange={({ target }) => {
        // Set at the first keystroke and carried along, because question.name changes during
        // typing. From "old", typing "ag" and then "age" where "age" is taken must return to
        // "old", and question.name would by then say "ag".
        const before = typing?.before ?? question.name;
        const key = target.value.trim();
        setTyping({ text: target.value, before });
        // Sent on refused keystrokes too, since the name stored by the keystroke before has to be
        // taken back.
        onChange({ name: isUsable(key) ? key : before });
      }}
      onBlur={() => {
        // A usable text gives way to the stored, trimmed key: "mood " becomes "mood". A refused
        // one stays with its error, and its before still holds when typing resumes.
        if (!isRefused) setTyping(undefined);
      }}
    />
  );
}
