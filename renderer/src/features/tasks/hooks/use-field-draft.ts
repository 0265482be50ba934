import {
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { refusalOf } from '@/components/ui/input-refusal';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { refuseToClose } from '@/hooks/use-unsent-guard';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { friendlyError } from '@/lib/friendly-error';
import type { FieldError } from '@/lib/overtaken-text';
import { offerWords } from '@/stores/unsaved-words';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface Draft {
  readonly text: string;
  /** The stored text that the user has last seen. */
  readonly base: string;
  /** Where it was typed; absent for a choice. */
  readonly field?: Field;
}

/** Dates, numbers and choices are replaced as a whole, with nobody's words in them. */
const isProse = ({ field }: Draft): boolean => field?.type === 'text' || field?.type === 'textarea';

const isRefused = ({ field }: Draft): boolean => field?.validity.valid === false;

/**
 * A field that saves itself when it is left. It follows `stored` until the user types; the draft
 * then outlives remote changes and failed saves, and replaces no text that a colleague saved
 * meanwhile before the user has seen it. `write` reports its own failure, and rejects.
 */
export function useFieldDraft(stored: string, write: (text: string) => Promise<unknown>) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState<Draft>();
  const [refusal, refuse] = useSentence();
  /** Each comes back as the stored text, and is no colleague's then. */
  const [sent, setSent] = useState<readonly string[]>([]);
  const latest = useRef<{ text: string; done: Promise<unknown> }>(null);

  const isOwn = sent.includes(stored);
  const isOvertakenBy = (entry: Draft): boolean =>
    isProse(entry) && !isOwn && new Set([entry.text, entry.base, stored]).size === 3;

  /** Saves run one after another, so that the second can update the row that the first created. */
  async function save(entry: Draft): Promise<unknown> {
    const { text, field } = entry;
    refuse();
    if (isRefused(entry) && field instanceof HTMLInputElement) {
      const reason = refusalOf(field);
      const sentence: Sentence = (t) => t('fieldDraft.refused', { reason: reason(t) });
      refuse(sentence);
      throw new Error(sentence(t));
    }
    const running = latest.current;
    if (running?.text === text) return running.done;
    const isUnchanged = text === stored || (text === entry.base && !isOwn);
    if (!running && isUnchanged) return setDraft(undefined);
    if (isOvertakenBy(entry)) return refuseToClose(t('overtaken.undecided'));
    setSent((before) => [...before, text]);
    const done = Promise.allSettled([running?.done])
      .then(() => write(text))
      .then(() => {
        setSent((all) => all.slice(all.indexOf(text)));
        setDraft((now) => (now?.text === text ? undefined : now));
      })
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
    const unreadable = field.validity.badInput && { text: field.value, field, base: stored };
    const entry = draft ?? unreadable;
    if (entry) commit(entry);
  }

  useEffect(() => {
    // A start after the end is refused, until the end has been moved too.
    if (refusal && draft && !isRefused(draft) && draft.field !== document.activeElement)
      commit(draft);
  });

  const [scope] = useState(useActorScope());
  const unsaved = useRef<Draft>(undefined);
  useLayoutEffect(() => {
    unsaved.current = draft;
  });
  /** Where another record takes its place, nobody can choose or try again in the field. */
  const leaveUnsaved = useEffectEvent(() => {
    const entry = unsaved.current;
    const isCurrent = () => currentActorScope() === scope;
    if (!entry || !isCurrent()) return;
    const isOvertaken = isOvertakenBy(entry);
    save(entry).catch((error) => {
      if (!isCurrent() || !isProse(entry) || !entry.text.trim()) return;
      const failure = isOvertaken ? { status: 409 } : error;
      offerWords((t) => t('sync.writeDropped', { reason: friendlyError(failure, t) }), entry.text);
    });
  });
  useEffect(() => () => leaveUnsaved(), []);

  useWindowCloseSave(
    () => draft !== undefined,
    async () => draft && save(draft),
    {
      getDraft: () => draft?.text ?? '',
      discard() {
        unsaved.current = undefined;
        setDraft(undefined);
        return true;
      },
    },
  );

  function errorOf(entry: Draft | undefined): FieldError {
    if (!entry || !isOvertakenBy(entry)) return entry && refusal;
    return {
      stored,
      onKeepOwn: () => commit({ ...entry, base: stored }),
      onTakeStored: () => setDraft(undefined),
    };
  }

  const value = draft?.text ?? stored;
  return {
    value,
    /** For controls that save as soon as something is chosen. */
    commit: (text: string) => commit({ text, base: stored }),
    /** Spread onto an `Input` or a `Textarea`. */
    input: {
      value,
      error: errorOf(draft),
      onChange: ({ target }: { target: Field }) =>
        setDraft((before) => ({ text: target.value, field: target, base: before?.base ?? stored })),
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
