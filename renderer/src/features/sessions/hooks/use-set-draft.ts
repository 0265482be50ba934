import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { showErrorToast } from '@/lib/feedback';
import { WordedError } from '@/lib/friendly-error';
import type { SetChange } from '../lib/session-writes';
import { figuresInWords } from '../lib/typed-targets';

/** By set and field: what could not be written. It outlives the row, which another exercise replaces. */
export type UnstoredTexts = Map<string, Readonly<Record<string, string>>>;

/**
 * What is being typed into a set row, by field. It hides the stored value until it is written, so
 * a row from the client's app never overwrites it. `toChange` returns null for invalid text.
 */
export function useSetDraft(
  toChange: (key: string, text: string) => SetChange | null,
  write: (change: SetChange) => Promise<boolean>,
  setId: string,
  unstored: UnstoredTexts,
) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState(() => unstored.get(setId) ?? {});

  const writing = useRef(new Map<string, { text: string; isWritten: Promise<boolean> }>()).current;

  async function store(key: string, text: string): Promise<boolean> {
    const change = toChange(key, text);
    if (!change) return false;
    const isWritten = await write(change);
    const { [key]: _, ...others } = unstored.get(setId) ?? {};
    unstored.set(setId, isWritten ? others : { ...others, [key]: text });
    if (!isWritten) return false;
    setTyped((now) =>
      Object.fromEntries(Object.entries(now).filter((each) => each[0] !== key || each[1] !== text)),
    );
    return true;
  }
  /** Logging a set leaves its field, too: both ask for the same write. */
  async function commit(key: string): Promise<boolean> {
    const text = typed[key];
    if (text === undefined) return true;
    const running = writing.get(key);
    if (running?.text === text) return running.isWritten;
    const started = { text, isWritten: store(key, text) };
    writing.set(key, started);
    const isWritten = await started.isWritten;
    if (writing.get(key) === started) writing.delete(key);
    return isWritten;
  }
  const commitAll = async () => (await Promise.all(Object.keys(typed).map(commit))).every(Boolean);

  // Going on to another exercise takes the row away, and the mark on its invalid text with it.
  const reportInvalid = useEffectEvent(() => {
    const invalid = Object.entries(typed).find(([key, text]) => !toChange(key, text));
    if (invalid)
      showErrorToast(new WordedError(t('workouts.session.invalidLost', { text: invalid[1] })));
  });
  useEffect(() => () => reportInvalid(), []);

  useWindowCloseSave(
    () => Object.keys(typed).length > 0,
    async () => {
      if (!(await commitAll())) throw new Error(t('common.saveFailed'));
    },
    {
      getDraft: () => figuresInWords(t, typed),
      discard() {
        setTyped({});
        unstored.delete(setId);
        return true;
      },
    },
  );
  return {
    typed,
    commit,
    commitAll,
    type: (key: string, text: string) => setTyped((now) => ({ ...now, [key]: text })),
  };
}
