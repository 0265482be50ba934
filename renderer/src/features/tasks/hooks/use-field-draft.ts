import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { refusalOf } from '@/components/ui/input-refusal';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface Draft {
  readonly text: string;
  /** Where it was typed; absent for a choice. */
  readonly field?: Field;
}

const isRefused = ({ field }: Draft): boolean => field?.validity.valid === false;

/**
 * A field that saves itself when it is left. It follows `stored` until the user types; the draft
 * then outlives remote changes and failed saves. `write` reports its own failure, and rejects.
 */
export function useFieldDraft(stored: string, write: (text: string) => Promise<unknown>) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState<Draft>();
  const [refusal, setRefusal] = useState<string>();
  const latest = useRef<{ text: string; done: Promise<unknown> }>(null);

  /** Saves run one after another, so that the second can update the row that the first created. */
  async function save(entry: Draft): Promise<unknown> {
    const { text, field } = entry;
    const reason =
      isRefused(entry) && field instanceof HTMLInputElement
        ? t('fieldDraft.refused', { reason: refusalOf(field) })
        : undefined;
    setRefusal(reason);
    if (reason) throw new Error(reason);
    const running = latest.current;
    if (running?.text === text) return running.done;
    if (!running && text === stored) return setDraft(undefined);
    const done = Promise.allSettled([running?.done])
      .then(() => write(text))
      .then(() => setDraft((now) => (now?.text === text ? undefined : now)))
      .finally(() => {
        if (latest.current?.done === done) latest.current = null;
      });
    latest.current = { text, done };
    return done;
  }

  function commit(entry: Draft): void {
    setDraft(entry);
    // The failure is on screen by now, and the draft stays.
    save(entry).catch(() => {});
  }

  function leave(field: Field): void {
    // Half a date in an empty field is no change: its value is empty before and after.
    const entry = draft ?? (field.validity.badInput ? { text: field.value, field } : undefined);
    if (entry) commit(entry);
  }

  useEffect(() => {
    // A start after the end is refused, until the end has been moved too.
    if (refusal && draft && !isRefused(draft) && draft.field !== document.activeElement)
      commit(draft);
  });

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
    /** For controls that save as soon as something is chosen. */
    commit: (text: string) => commit({ text }),
    /** Spread onto an `Input` or a `Textarea`. */
    input: {
      value,
      error: draft && refusal,
      onChange: ({ target }: { target: Field }) => setDraft({ text: target.value, field: target }),
      onKeyDown(event: KeyboardEvent): void {
        if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
        // A form around the field would close on Enter without the field ever being left.
        event.preventDefault();
        leave(event.target);
      },
      onBlur: ({ target }: { target: Field }) => leave(target),
    },
  };
}
