/*
 * Provides the forms for creating and editing categories, courses, modules and lessons in place.
 * TitledForm is the base: it owns the title, the buttons and the guard that handles submitting,
 * cancelling and errors. The richer forms keep their extra field in their own state, pass the
 * input as children and its value as values, and add it to the title when onDone is called. The
 * exported wrappers differ mainly in the level they set, which selects the wording and is handed
 * to the guard.
 */
import { type FormEvent, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input, Textarea } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import { useKBFormGuard } from '../hooks/use-kb-form-guard';
import { useKbLanguage } from '../hooks/use-kb-language';
import {
  KB_ITEMS,
  type KBCategoryRow,
  type KBLessonRow,
  type KBLevel,
  type KBRow,
  kbTranslation,
} from '../lib/kb-rows';
import { LessonMarkdown } from './lesson-markdown';

export interface InlineFormProps<Row, Fields> {
  /** Absent for a new row. */
  initial: Row | undefined;
  parentId: string | undefined;
  /**
   * The promise is handed to the guard, which runs the save, so a failure should reject rather
   * than be swallowed by the caller.
   */
  onDone: (fields: Fields) => Promise<unknown>;
  onCancel: () => void;
}

/** The forms edit the stored text. Where the lists show its translation, an edit would seem lost. */
function useTranslationHint() {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  // One hook call gives a function that serves any field of the form. Without a translation in the
  // current language the falsy text itself is returned, so no sentence appears.
  return (translations: unknown): ReactNode => {
    const text = kbTranslation(translations, lang);
    return text && <span className="line-clamp-2">{t('kb.form.translationStays', { text })}</span>;
  };
}

interface TitledFormProps extends InlineFormProps<KBRow, { title: string }> {
  /**
   * Selects the translation keys through KB_ITEMS, and at modules also the compact layout.
   */
  level: KBLevel;
  /** The values of the fields in `children`. */
  values?: object;
  children?: ReactNode;
}

function TitledForm({
  level,
  initial,
  parentId,
  values,
  onDone,
  onCancel,
  children,
}: TitledFormProps) {
  const { t } = useTranslation();
  // The row is read on the first render only, so a refetch that brings a new initial doesn't
  // overwrite what the user has typed.
  const [title, setTitle] = useState(initial?.title ?? '');
  // The guard sees the title together with the values of the child fields. A field that is added
  // to the children but not to values would be unknown to it.
  const guard = useKBFormGuard(level, { title, ...values }, onCancel, initial?.id, parentId);
  const translationHint = useTranslationHint();
  const heading = t(`kb.form.${initial ? 'edit' : 'new'}${KB_ITEMS[level]}`);
  // A module's form shows no heading and no visible label. The form and the input then get their
  // names from aria-label, and the button says add instead of create.
  const isBare = level === 'modules';

  function submit(event: FormEvent): void {
    event.preventDefault();
    // A title of spaces alone is not submitted, and " Sleep " is saved as "Sleep". The promise is
    // not awaited here, as progress and failure come back through guard.saving and guard.error.
    if (title.trim()) void guard.submit(() => onDone({ title: title.trim() }));
  }
  return (
    <form aria-label={heading} onSubmit={submit} className="flex flex-col gap-3 py-3">
      {!isBare && <h3 className="font-semibold">{heading}</h3>}
      <fieldset disabled={guard.disabled} className="flex min-w-0 flex-col gap-3">
        <Input
          autoFocus
          {...(isBare
            ? { 'aria-label': t('kb.form.title'), placeholder: t('kb.form.moduleTitlePlaceholder') }
            : { label: t('kb.form.title') })}
          hint={translationHint(initial?.j_title_i18n)}
          value={title}
          onChange={({ target }) => setTitle(target.value)}
        />
        {children}
      </fieldset>
      {guard.error && (
        <p role="alert" className="text-danger-ink">
          {guard.error}
        </p>
      )}
      <div className="flex justify-end gap-2">
        <Button type="button" variant="ghost" disabled={guard.saving} onClick={guard.cancel}>
          {t('kb.form.cancel')}
        </Button>
        <Button type="submit" loading={guard.saving} disabled={guard.disabled || !title.trim()}>
          {t(initial ? 'kb.form.save' : isBare ? 'kb.form.add' : 'kb.form.create')}
        </Button>
      </div>
    </form>
  );
}

type DescribedFormProps = InlineFormProps<
  KBRow & Pick<KBCategoryRow, 'description' | 'j_description_i18n'>,
  { title: string; description: string | null }
>;

/**
 * Holds the description next to the title that TitledForm holds, and joins the two on saving. The
 * description is trimmed, and a blank one is saved as null, not as an empty string.
 */
function DescribedForm({ onDone, ...form }: DescribedFormProps & { level: KBLevel }) {
  const { t } = useTranslation();
  const translationHint = useTranslationHint();
  const [description, setDescription] = useState(form.initial?.description ?? '');
  return (
    <TitledForm
      {...form}
      values={{ description }}
      onDone={({ title }) => onDone({ title, description: description.trim() || null })}
    >
      <Textarea
        label={t('kb.form.description')}
        hint={translationHint(form.initial?.j_description_i18n)}
        rows={2}
        value={description}
        onChange={({ target }) => setDescription(target.value)}
      />
    </TitledForm>
  );
}

export const InlineCategoryForm = (props: DescribedFormProps) => (
  <DescribedForm {...props} level="categories" />
);

export const InlineCourseForm = (props: DescribedFormProps) => (
  <DescribedForm {...props} level="courses" />
);

/**
 * Modules have a title and nothing else, so the base form is used directly.
 */
export const InlineModuleForm = (props: InlineFormProps<KBRow, { title: string }>) => (
  <TitledForm {...props} level="modules" />
);

/**
 * The order is that of the segments, and each value also completes a kb.form translation key, so a
 * new mode needs its own text.
 */
const CONTENT_MODES = ['editing', 'preview'] as const;
type ContentMode = (typeof CONTENT_MODES)[number];

/**
 * Saves the content exactly as typed, unlike the title, because leading spaces and line ends carry
 * meaning in Markdown.
 */
export function InlineLessonForm({
  onDone,
  ...form
}: InlineFormProps<KBLessonRow, { title: string; content_markdown: string }>) {
  const { t } = useTranslation();
  const translationHint = useTranslationHint();
  // The text lives here and not in the textarea, which is unmounted during the preview. Switching
  // back and forth therefore keeps the input, and saving works from either mode.
  const [content, setContent] = useState(form.initial?.content_markdown ?? '');
  const [mode, setMode] = useState<ContentMode>('editing');
  const label = t('kb.form.contentMarkdown');
  return (
    <TitledForm
      {...form}
      level="lessons"
      values={{ content }}
      onDone={({ title }) => onDone({ title, content_markdown: content })}
    >
      <div className="flex items-center justify-between">
        <span className="font-medium">{label}</span>
        <Segments
          aria-label={t('common.view')}
          value={mode}
          onChange={setMode}
          options={CONTENT_MODES.map((value) => ({ value, label: t(`kb.form.${value}`) }))}
        />
      </div>
      {mode === 'editing' ? (
        <Textarea
          aria-label={label}
          hint={translationHint(form.initial?.j_content_i18n)}
          rows={8}
          value={content}
          onChange={({ target }) => setContent(target.value)}
        />
      ) : (
        <LessonMarkdown markdown={content} className="max-h-96 min-h-44 overflow-y-auto" />
      )}
    </TitledForm>
  );
}
