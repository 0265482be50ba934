import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import type { SetChange } from '../lib/session-writes';

/**
 * What is being typed into a set row, by field. It hides the stored value until it is written, so
 * a row from the client's app never overwrites it. `toChange` returns null for invalid text.
 */
export function useSetDraft(
  toChange: (key: string, text: string) => SetChange | null,
  write: (change: SetChange) => Promise<boolean>,
) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState<Readonly<Record<string, string>>>({});

  async function commit(key: string): Promise<boolean> {
    const text = typed[key];
    if (text === undefined) return true;
    const change = toChange(key, text);
    if (!change || !(await write(change))) return false;
    setTyped((now) =>
      Object.fromEntries(Object.entries(now).filter((each) => each[0] !== key || each[1] !== text)),
    );
    return true;
  }
  const commitAll = async () => (await Promise.all(Object.keys(typed).map(commit))).every(Boolean);

  useWindowCloseSave(
    () => Object.keys(typed).length > 0,
    async () => {
      if (!(await commitAll())) throw new Error(t('common.saveFailed'));
    },
    {
      getDraft: () => JSON.stringify(typed),
      discard() {
        setTyped({});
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
