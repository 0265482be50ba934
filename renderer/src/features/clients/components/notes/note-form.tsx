import { NOTE_CATEGORIES } from '@shared/clients/note-categories';
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Checkbox } from '@/components/ui/checkbox';
import { Select } from '@/components/ui/select';
import { Textarea } from '@/components/ui/textarea';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { enumLabel } from '@/lib/enum-label';

const MAX_LENGTH = 5000;

export interface NoteFormData {
  readonly content: string;
  /** Empty for none. */
  readonly category: string;
  readonly is_pinned: boolean;
}

const EMPTY: NoteFormData = { content: '', category: '', is_pinned: false };

interface NoteFormProps {
  defaultValues?: NoteFormData;
  submitLabel: string;
  /** Takes the changed fields; fails when they could not be saved, and the form stays as it is. */
  onSubmit: (changes: Partial<NoteFormData>) => Promise<unknown>;
  onCancel: () => void;
  isPending: boolean;
  /** The note is gone meanwhile: its text can still be copied. */
  unavailable?: boolean;
}

const changesOf = (before: NoteFormData, now: NoteFormData): Partial<NoteFormData> => ({
  ...(now.content !== before.content && { content: now.content }),
  ...(now.category !== before.category && { category: now.category }),
  ...(now.is_pinned !== before.is_pinned && { is_pinned: now.is_pinned }),
});

export function NoteForm({
  defaultValues = EMPTY,
  submitLabel,
  onSubmit,
  onCancel,
  isPending,
  unavailable = false,
}: NoteFormProps) {
  const { t } = useTranslation();
  // What others change meanwhile is not this form's to write.
  const [initial] = useState(defaultValues);
  const [note, setNote] = useState(initial);
  const changes = changesOf(initial, note);
  const [error, setError] = useState<string>();
  const change = (part: Partial<NoteFormData>) => setNote({ ...note, ...part });

  const formRef = useRef<HTMLFormElement>(null);
  const textRef = useRef<HTMLTextAreaElement>(null);
  useEffect(() => {
    formRef.current?.scrollIntoView({ block: 'nearest' });
    textRef.current?.focus({ preventScroll: true });
  }, []);

  const writing = useRef<Promise<unknown>>(null);
  const save = async () => {
    const problem =
      (unavailable && t('clients.notes.editUnavailable')) ||
      (note.content.trim() === '' && t('clients.notes.contentRequired')) ||
      (note.content.length > MAX_LENGTH && t('clients.notes.contentTooLong', { max: MAX_LENGTH }));
    setError(problem || undefined);
    if (problem) {
      textRef.current?.focus();
      throw new Error(problem);
    }
    // Closing the tab right after Save joins that write, instead of creating the note again.
    writing.current ??= onSubmit(changes).finally(() => {
      writing.current = null;
    });
    await writing.current;
  };
  useWindowCloseSave(() => Object.keys(changes).length > 0, save, {
    getDraft: () => note.content,
    discard() {
      onCancel();
      return true;
    },
  });

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // What went wrong is on screen by now.
    save().catch(() => {});
  };
  return (
    <form ref={formRef} onSubmit={submit} className="flex flex-col gap-3">
      {unavailable && <p role="status">{t('clients.notes.editUnavailable')}</p>}
      <Textarea
        ref={textRef}
        aria-label={t('clients.notes.content')}
        placeholder={t('clients.notes.contentPlaceholder')}
        value={note.content}
        error={error}
        readOnly={isPending}
        rows={4}
        onChange={(event) => change({ content: event.target.value })}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && (event.ctrlKey || event.metaKey)) submit(event);
        }}
        className="text-sm"
      />
      <div className="flex items-center gap-3">
        <Select
          aria-label={t('clients.notes.category')}
          value={note.category}
          disabled={isPending}
          options={[
            { value: '', label: t('clients.notes.categoryNone') },
            ...NOTE_CATEGORIES.map((value) => ({
              value,
              label: enumLabel(t, 'noteCategory', value),
            })),
          ]}
          onChange={(event) => change({ category: event.target.value })}
          className="w-40"
        />
        <Checkbox
          label={t('clients.notes.pin')}
          checked={note.is_pinned}
          disabled={isPending}
          onChange={(event) => change({ is_pinned: event.target.checked })}
        />
        <div className="flex-1" />
        <Button type="button" variant="ghost" onClick={onCancel} disabled={isPending}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" loading={isPending} disabled={unavailable}>
          {submitLabel}
        </Button>
      </div>
    </form>
  );
}
