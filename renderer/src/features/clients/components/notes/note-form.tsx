/*
 * Edits a new or an existing note: text, category and whether it is pinned. The values, their
 * validation and saving run through `useDraftForm`, which calls `onSubmit` to save and `onCancel`
 * to discard. When the form opens, it scrolls into view and puts the cursor at the end of the
 * text. A new note is saved on closing only on the day it was begun, while an edited one may be
 * saved on any day.
 */
import { MAX_NOTE_LENGTH, NOTE_CATEGORIES } from '@shared/clients/note-categories';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Checkbox } from '@/components/ui/checkbox';
import { Select } from '@/components/ui/select';
import { Textarea } from '@/components/ui/textarea';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { enumLabel } from '@/lib/enum-label';
import { todayLocalKey } from '@/lib/format';

export interface NoteFormData {
  readonly content: string;
  /** Empty for none. */
  readonly category: string;
  readonly is_pinned: boolean;
}

/**
 * Compared by identity below to recognise a new note. A caller who passes an equal object of its
 * own is treated as editing an existing note.
 */
const EMPTY: NoteFormData = { content: '', category: '', is_pinned: false };

interface NoteFormProps {
  defaultValues?: NoteFormData;
  /** Also gets the note as it was before. Fails when it could not be saved, and the form stays. */
  onSubmit: (note: NoteFormData, before: NoteFormData) => Promise<unknown>;
  onCancel: () => void;
  /** The note is gone meanwhile: its text can still be copied. */
  unavailable?: boolean;
}

export function NoteForm({
  defaultValues = EMPTY,
  onSubmit,
  onCancel,
  unavailable = false,
}: NoteFormProps) {
  const { t } = useTranslation();
  useOpenerFocus();
  // The function is passed, not called, so React runs it once on the first render, and the day
  // stays fixed however long the form is open.
  const [begunOn] = useState(todayLocalKey);
  const form = useDraftForm({
    initial: defaultValues,
    shared: ['content'],
    // The first message that applies wins, and false means no complaint. An unavailable note
    // therefore never validates, whatever its text. Text of spaces alone counts as empty, while
    // the length is measured with its spaces.
    validate: ({ content }) => ({
      content:
        (unavailable && t('clients.notes.editUnavailable')) ||
        (content.trim() === '' && t('clients.notes.contentRequired')) ||
        (content.length > MAX_NOTE_LENGTH &&
          t('clients.notes.contentTooLong', { max: MAX_NOTE_LENGTH })),
    }),
    save: onSubmit,
    discard: onCancel,
    // A new note would be filed under a day on which nobody has written it.
    get savesOnClose() {
      // A getter, so the day is compared when closing asks for it and not when the form last
      // rendered. Begun on 3 March and closed on 5 March, the keys differ and a new note is not
      // saved; an edited note passes by the first condition.
      return defaultValues !== EMPTY || begunOn === todayLocalKey();
    },
  });

  const formRef = useRef<HTMLFormElement>(null);
  const textRef = useRef<HTMLTextAreaElement>(null);
  // Runs once on mount; repeating it on later renders would move the cursor while someone is
  // typing.
  useEffect(() => {
    // Brings the whole form into view, with its buttons. Focusing without scrolling then keeps the
    // browser from moving the page again for the text field alone.
    formRef.current?.scrollIntoView({ block: 'nearest' });
    const text = textRef.current;
    text?.focus({ preventScroll: true });
    // The browser would put the cursor before what is written there.
    text?.setSelectionRange(text.value.length, text.value.length);
  }, []);

  // noValidate leaves the messages to the form's own validation. While a save is running the text
  // is read-only and the other fields are disabled, so nothing changes under it.
  return (
    <form ref={formRef} noValidate onSubmit={form.onSubmit} className="flex flex-col gap-3">
      {unavailable && <p role="status">{t('clients.notes.editUnavailable')}</p>}
      <Textarea
        ref={textRef}
        aria-label={t('clients.notes.content')}
        placeholder={t('clients.notes.contentPlaceholder')}
        readOnly={form.isSaving}
        rows={4}
        {...form.field('content')}
        onKeyDown={({ key, ctrlKey, metaKey }) => {
          // Ctrl or Cmd with Enter submits, while Enter alone starts a new line. requestSubmit
          // fires the submit event and so takes the same path as the save button; submit() would
          // skip the handler.
          if (key === 'Enter' && (ctrlKey || metaKey)) formRef.current?.requestSubmit();
        }}
        className="text-sm"
      />
      <div className="flex items-center gap-3">
        <Select
          aria-label={t('clients.notes.category')}
          disabled={form.isSaving}
          options={[
            { value: '', label: t('clients.notes.categoryNone') },
            ...NOTE_CATEGORIES.map((value) => ({
              value,
              label: enumLabel(t, 'noteCategory', value),
            })),
          ]}
          {...form.field('category')}
          className="w-40"
        />
        <Checkbox
          label={t('clients.notes.pin')}
          checked={form.values.is_pinned}
          disabled={form.isSaving}
          onChange={({ target }) => form.change({ is_pinned: target.checked })}
        />
        <div className="flex-1" />
        <Button type="button" variant="ghost" onClick={onCancel} disabled={form.isSaving}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" loading={form.isSaving} disabled={unavailable}>
          {t('common.save')}
        </Button>
      </div>
    </form>
  );
}
