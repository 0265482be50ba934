import { type KeyboardEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';

interface FieldEvent {
  readonly target: { readonly value: string; readonly validity: { readonly valid: boolean } };
}

interface Draft {
  readonly text: string;
  readonly isValid: boolean;
}

/**
 * A field that saves itself when it is left. It follows `stored` until the user types; the draft
 * then outlives remote changes and failed saves. `write` reports its own failure, and rejects.
 */
export function useFieldDraft(stored: string, write: (text: string) => Promise<unknown>) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState<Draft>();
  const [isRefused, setRefused] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const latest = useRef<{ text: string; done: Promise<unknown> }>(null);

  /** Saves run one after another, so that the second can update the row that the first created. */
  async function save({ text, isValid }: Draft): Promise<unknown> {
    setRefused(!isValid);
    if (!isValid) throw new Error(t('fieldDraft.invalid'));
    const running = latest.current;
    if (running?.text === text) return running.done;
    if (!running && text === stored) return setDraft(undefined);
    setSaving(true);
    const done = Promise.allSettled([running?.done])
      .then(() => write(text))
      .then(() => setDraft((now) => (now?.text === text ? undefined : now)))
      .finally(() => {
        if (latest.current?.done !== done) return;
        latest.current = null;
        setSaving(false);
      });
    latest.current = { text, done };
    return done;
  }

  function commit(text: string, isValid = true): void {
    setDraft({ text, isValid });
    // The failure is on screen by now, and the draft stays.
    save({ text, isValid }).catch(() => {});
  }

  useWindowCloseSave(
    () => draft !== undefined,
    async () => draft && save(draft),
    {
      getDraft: () => draft?.text ?? '',
      discard() {
        setDraft(undefined);
        return true;
      },
    },
  );

  const value = draft?.text ?? stored;
  return {
    value,
    isSaving,
    /** For controls that save as soon as something is chosen. */
    commit,
    /** Spread onto an `Input` or a `Textarea`. */
    input: {
      value,
      error: draft && isRefused ? t('fieldDraft.invalid') : undefined,
      onChange: ({ target }: FieldEvent) =>
        setDraft({ text: target.value, isValid: target.validity.valid }),
      onKeyDown(event: KeyboardEvent): void {
        if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
        // A form around the field would close on Enter without the field ever being left.
        event.preventDefault();
        if (draft) commit(draft.text, event.target.validity.valid);
      },
      onBlur: ({ target }: FieldEvent) => draft && commit(draft.text, target.validity.valid),
    },
  };
}
